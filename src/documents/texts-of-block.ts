/*
 * Collects the strings of a block that can be read as text.
 */
import type { DocBlock } from './document.ts';

/** All texts that are visible in a block. */
export function textsOfBlock(block: DocBlock): readonly string[] {
  switch (block.kind) {
    case 'text':
      return [block.text];
    case 'row':
      return [block.label, block.value];
    case 'code':
      // The QR data is left out, as are the digits of a pattern below.
      return [block.barcodeData];
    case 'table':
      return [...block.header, ...block.rows.flatMap((row) => row.cells)];
    case 'signatures':
      return block.captions;
    case 'divider':
    case 'spacer':
    case 'pattern':
    case 'logo':
      return [];
  }
}
