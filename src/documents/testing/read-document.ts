/*
 * Flattens the blocks of a finished document into plain text that a test can compare as one
 * string. Labels carry no blocks, so they throw instead.
 */
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { DocBlock, DocumentOutput } from '../document.ts';

/** The text of a document, line by line, for tests. A row becomes `Client | Amel`. */
export function readDocument(output: DocumentOutput): string {
  if ('labels' in output) throw new Error('Labels have no lines');
  // Non-breaking and narrow spaces become ordinary ones, so expected strings can be typed
  // normally.
  return withoutMarks(output.blocks.flatMap(linesOf).join('\n')).replace(/[\u00a0\u202f]/g, ' ');
}

function linesOf(block: DocBlock): string[] {
  switch (block.kind) {
    case 'text':
      return [block.boxed ? `[${block.text}]` : block.text];
    case 'row':
      return [`${'  '.repeat(block.indent)}${block.label} | ${block.value}`];
    case 'code':
      return [`||| ${block.barcodeData}${block.qrData ? ` ${block.qrData}` : ''}`];
    case 'table':
      return [block.header, ...block.rows.map((row) => row.cells)].map((cells) => cells.join(' | '));
    case 'signatures':
      return [block.captions.map((caption) => `____ ${caption}`).join(' ')];
    case 'pattern':
      return [`pattern ${block.digits.join('-')}`];
    case 'divider':
      return ['---'];
    case 'spacer':
      // A spacer adds no line at all, so a test cannot notice one from this text.
      return [];
    case 'logo':
      return ['logo'];
  }
}
