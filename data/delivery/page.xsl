<?xml version="1.0" encoding="UTF-8"?>
<!-- Turns any XML file of a delivery medium into a page to read. It ships under each name that a standard asks
     for. -->
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform">
 <xsl:output method="html" encoding="UTF-8" indent="no" doctype-system="about:legacy-compat"/>

 <xsl:template match="/*">
  <xsl:variable name="title">
   <xsl:choose>
    <xsl:when test="self::photodata">写真管理ファイル</xsl:when>
    <xsl:when test="self::constdata">工事管理ファイル</xsl:when>
    <xsl:when test="self::gyomudata">業務管理ファイル</xsl:when>
    <xsl:otherwise>送付管理表</xsl:otherwise>
   </xsl:choose>
  </xsl:variable>
  <html lang="ja">
   <head>
    <title><xsl:value-of select="$title"/></title>
    <style>
     body { font: 14px/1.6 "Yu Gothic", Meiryo, "IPAPGothic", sans-serif; color: #222; max-width: 1000px; margin: 24px auto; padding: 0 16px; }
     h1 { font-size: 22px; border-bottom: 3px solid #2f6690; padding-bottom: 6px; }
     h1 small { float: right; font-size: 13px; font-weight: normal; color: #666; line-height: 36px; }
     h2 { font-size: 16px; color: #2f6690; margin: 24px 0 6px; }
     table { border-collapse: collapse; width: 100%; }
     th, td { border: 1px solid #c8d0d8; padding: 4px 10px; text-align: left; vertical-align: top; }
     th { background: #f1f5f8; font-weight: normal; width: 240px; }
     td table { margin: 2px 0; }
     td th { width: 180px; }
     .photo { margin: 14px 0; page-break-inside: avoid; break-inside: avoid; }
     .photo > tbody > tr > td { border: 0; padding: 0; }
     .photo .picture { width: 334px; }
     .picture img { width: 320px; border: 1px solid #c8d0d8; }
     .photo th { width: 150px; }
     .photo caption { text-align: left; font-weight: bold; padding: 2px 0 4px; }
    </style>
   </head>
   <body>
    <h1>
     <xsl:if test="self::photodata"><small>写真 <xsl:value-of select="count(写真情報)"/> 枚</small></xsl:if>
     <xsl:value-of select="$title"/>
    </h1>
    <xsl:apply-templates select="*[*]" mode="section"/>
    <xsl:if test="*[not(*)]">
     <h2>その他</h2>
     <table><xsl:apply-templates select="*[not(*)]"/></table>
    </xsl:if>
   </body>
  </html>
 </xsl:template>

 <xsl:template match="*" mode="section">
  <h2><xsl:value-of select="name()"/></h2>
  <table><xsl:apply-templates select="*"/></table>
 </xsl:template>

 <!-- A row for each text, and a table in the table for each group. -->
 <xsl:template match="*">
  <tr>
   <th><xsl:value-of select="name()"/></th>
   <td>
    <xsl:choose>
     <xsl:when test="*"><table><xsl:apply-templates select="*"/></table></xsl:when>
     <xsl:otherwise><xsl:value-of select="."/></xsl:otherwise>
    </xsl:choose>
   </td>
  </tr>
 </xsl:template>

 <!-- A photo beside what is told about it; the files lie below the document. -->
 <xsl:template match="写真情報" mode="section">
  <table class="photo">
   <caption>
    <xsl:value-of select="写真ファイル情報/シリアル番号"/>
    <xsl:text>　</xsl:text>
    <xsl:value-of select="撮影工種区分/写真タイトル"/>
   </caption>
   <tr>
    <td class="picture">
     <xsl:variable name="name" select="normalize-space(写真ファイル情報/写真ファイル名)"/>
     <a href="PIC/{$name}"><img src="PIC/{$name}" alt="{$name}" width="320" loading="lazy"/></a>
    </td>
    <td>
     <table>
      <xsl:apply-templates select=".//*[not(*)][normalize-space()][not(self::シリアル番号)][not(self::写真タイトル)]"/>
     </table>
    </td>
   </tr>
  </table>
 </xsl:template>

 <xsl:template match="参考図ファイル名">
  <tr>
   <th>参考図ファイル名</th>
   <td><a href="DRA/{normalize-space()}"><xsl:value-of select="."/></a></td>
  </tr>
 </xsl:template>
</xsl:stylesheet>
