// The parts of an Excel workbook besides its sheets.

const schemas = 'http://schemas.openxmlformats.org';
const kinds = 'application/vnd.openxmlformats-officedocument.spreadsheetml';
const links = `${schemas}/officeDocument/2006/relationships`;

export const sheetSchema = `xmlns="${schemas}/spreadsheetml/2006/main"`;

/** The positions of the cell formats in `styles.xml`. */
export const cellFormats = { plain: 0, heading: 1, date: 2, datetime: 3, percent: 4 };

const styles = `<styleSheet ${sheetSchema}>
<numFmts count="3">
<numFmt numFmtId="164" formatCode="dd/mm/yyyy"/>
<numFmt numFmtId="165" formatCode="dd/mm/yyyy hh:mm"/>
<numFmt numFmtId="166" formatCode="0.0%"/>
</numFmts>
<fonts count="2">
<font><sz val="11"/><name val="Calibri"/></font>
<font><b/><sz val="11"/><name val="Calibri"/></font>
</fonts>
<fills count="2">
<fill><patternFill patternType="none"/></fill>
<fill><patternFill patternType="gray125"/></fill>
</fills>
<borders count="1"><border/></borders>
<cellStyleXfs count="1"><xf/></cellStyleXfs>
<cellXfs count="5">
<xf/>
<xf fontId="1" applyFont="1"/>
<xf numFmtId="164" applyNumberFormat="1"/>
<xf numFmtId="165" applyNumberFormat="1"/>
<xf numFmtId="166" applyNumberFormat="1"/>
</cellXfs>
</styleSheet>`;

/** The files of a workbook by path. The names must be escaped for XML. */
export function workbookFiles(
  sheets: readonly { readonly name: string; readonly xml: string }[],
): Readonly<Record<string, string>> {
  const paths = sheets.map((_, index) => `worksheets/sheet${index + 1}.xml`);
  return {
    '[Content_Types].xml': `<Types xmlns="${schemas}/package/2006/content-types">
<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>
<Override PartName="/xl/workbook.xml" ContentType="${kinds}.sheet.main+xml"/>
<Override PartName="/xl/styles.xml" ContentType="${kinds}.styles+xml"/>
${paths.map((path) => `<Override PartName="/xl/${path}" ContentType="${kinds}.worksheet+xml"/>`).join('\n')}
</Types>`,
    '_rels/.rels': relations([['officeDocument', 'xl/workbook.xml']]),
    'xl/workbook.xml': `<workbook ${sheetSchema} xmlns:r="${links}">
<sheets>
${sheets.map(({ name }, index) => `<sheet name="${name}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`).join('\n')}
</sheets>
</workbook>`,
    'xl/_rels/workbook.xml.rels': relations([
      ...paths.map((path) => ['worksheet', path] as const),
      ['styles', 'styles.xml'],
    ]),
    'xl/styles.xml': styles,
    ...Object.fromEntries(sheets.map(({ xml }, index) => [`xl/${paths[index]}`, xml])),
  };
}

function relations(targets: readonly (readonly [type: string, target: string])[]): string {
  const list = targets.map(
    ([type, target], index) =>
      `<Relationship Id="rId${index + 1}" Type="${links}/${type}" Target="${target}"/>`,
  );
  return `<Relationships xmlns="${schemas}/package/2006/relationships">
${list.join('\n')}
</Relationships>`;
}
