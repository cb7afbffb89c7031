/*
 * Turns blocks of a document into pieces, which `flow` then distributes over pages. `layOutBlock`
 * picks the layout by kind; rows, tables and codes have their own modules, and the rest is laid
 * out here. Marks are placed relative to the top of their strip, and widths come from the sheet,
 * so the same blocks suit a roll or a page.
 */
import type {
  DocBlock,
  DocDivider,
  DocLogo,
  DocPatternGrid,
  DocSignatures,
  DocText,
} from '#documents/document.ts';
import { layOutCode } from './lay-out-code.ts';
import { layOutRow } from './lay-out-row.ts';
import { layOutTable } from './lay-out-table.ts';
import { rule } from './marks.ts';
import type { Pictures } from './pictures.ts';
import { setText, widthOf } from './set-text.ts';
import type { Sheet } from './sheet.ts';
import { beside, blank, heightOf, joinedStrips, moved, type Strip } from './strip.ts';

/**
 * A part of a block that stays on one page if possible. If a page begins with a piece of a table, the table's `heading`
 * is repeated above it.
 */
export interface Piece {
  readonly strips: readonly Strip[];
  /**
   * `flow` compares headings by identity, so the pieces of one table must share the same array.
   */
  readonly heading?: readonly Strip[];
}

export function layOutBlock(block: DocBlock, sheet: Sheet, pictures: Pictures): Piece[] {
  switch (block.kind) {
    case 'text':
      return layOutText(block, sheet);
    case 'row':
      return [{ strips: layOutRow(block, sheet) }];
    case 'table':
      return layOutTable(block, sheet);
    case 'code':
      return [{ strips: [layOutCode(block, sheet)] }];
    case 'spacer':
      return [{ strips: [blank(block.height * sheet.millimetre)] }];
    case 'divider':
      return [{ strips: [layOutDivider(block, sheet)] }];
    case 'signatures':
      return [{ strips: [joinedStrips(layOutSignatures(block, sheet))] }];
    case 'pattern':
      return [{ strips: [layOutPattern(block, sheet)] }];
    case 'logo':
      return [{ strips: [layOutPicture(block, sheet, pictures)] }];
  }
}

/** Lines are separate pieces, so that a long text can continue on the next page. */
function layOutText(block: DocText, sheet: Sheet): Piece[] {
  // A boxed text is a single strip, since its frame could not be continued on another page.
  if (block.boxed) return [{ strips: [boxed(block, sheet)] }];
  return setText(block.text, block.style, sheet, block).map((line) => ({ strips: [line] }));
}

function boxed({ text, style, ltr }: DocText, sheet: Sheet): Strip {
  const { line, paddingX, paddingY } = sheet.frame;
  const besideText = line + paddingX;
  const aboveText = line + paddingY;
  // The text is centred in the sheet less both borders. Moving it by `besideText` at the end puts
  // it in the middle of the sheet, where the frame is centred too.
  const lines = setText(text, style, sheet, { width: sheet.width - 2 * besideText, align: 'center', ltr });
  const width = widthOf(lines) + 2 * besideText;
  const height = heightOf(lines) + 2 * aboveText;
  const x = (sheet.width - width) / 2;
  const frame = [
    rule(x, 0, width, line),
    rule(x, height - line, width, line),
    rule(x, 0, line, height),
    rule(x + width - line, 0, line, height),
  ];
  return { height, marks: [...frame, ...moved(joinedStrips(lines).marks, besideText, aboveText)] };
}

function layOutDivider({ light }: DocDivider, sheet: Sheet): Strip {
  const { height, line, dash, pause } = sheet.divider;
  const { width } = sheet;
  const y = (height - line) / 2;
  if (!light) return { height, marks: [rule(0, y, width, line)] };
  // The last dash is cut at the edge. With a width of 10, dashes of 3 and pauses of 1, three
  // dashes begin at 0, 4 and 8, and the last is 2 wide.
  const bars = Array.from({ length: Math.ceil(width / (dash + pause)) }, (_, index) => {
    const x = index * (dash + pause);
    return { x, y: 0, width: Math.min(dash, width - x), height: line };
  });
  return { height, marks: [{ kind: 'bars', x: 0, y, width, bars }] };
}

function layOutSignatures({ captions }: DocSignatures, sheet: Sheet): Strip[] {
  const { room, line, gap, between } = sheet.signatures;
  // The spaces between columns are taken off first: two captions on a width of 100 with 10 between
  // them get 45 each.
  const width = (sheet.width - (captions.length - 1) * between) / captions.length;
  const columns = captions.map((caption, index) => ({
    x: index * (width + between),
    strips: [
      { height: line + gap, marks: [rule(0, 0, width, line)] },
      ...setText(caption, 'small', sheet, { width, align: 'center' }),
    ],
  }));
  // The blank strip leaves space to sign above the lines.
  return [blank(room), ...beside(columns)];
}

function layOutPattern({ digits, size }: DocPatternGrid, sheet: Sheet): Strip {
  // The pattern is square, so a sheet that is too narrow reduces its height as well.
  const width = Math.min(size * sheet.millimetre, sheet.width);
  return { height: width, marks: [{ kind: 'pattern', x: (sheet.width - width) / 2, y: 0, width, digits }] };
}

function layOutPicture({ image, height: millimetres }: DocLogo, sheet: Sheet, pictures: Pictures): Strip {
  const picture = pictures.get(image);
  // A picture missing from the map takes no height, and the document is printed without it.
  if (!picture) return blank(0);
  // The smaller scale wins, which keeps the proportions within both limits. A picture of 400 by
  // 100 with limits of 120 wide and 50 high is scaled by 0.3, to 120 by 30.
  const scale = Math.min(
    (millimetres * sheet.millimetre) / picture.height,
    Math.min(sheet.width, sheet.pictureWidth) / picture.width,
  );
  const width = picture.width * scale;
  const height = picture.height * scale;
  return { height, marks: [{ kind: 'picture', x: (sheet.width - width) / 2, y: 0, width, height, picture }] };
}
