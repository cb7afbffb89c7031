import type { PaperDocument } from '#documents/document.ts';
import { type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';

/** How many points an inch has. They are the unit of PDF files. */
export const POINTS = 72;

export const MILLIMETRE = POINTS / 25.4;

/** In points. */
export interface PageFormat {
  readonly width: number;
  /** Infinite for a roll. */
  readonly height: number;
  /** The same on all sides. */
  readonly margin: number;
}

const margins: Partial<Record<DocumentSize, number>> = { a4: 12, a5: 10, a6: 6 };

export function pdfPageFormatFor({ size, isLying }: Pick<PaperDocument, 'size' | 'isLying'>): PageFormat {
  const { width, height = Number.POSITIVE_INFINITY } = paperSizes[size];
  return {
    width: (isLying ? height : width) * MILLIMETRE,
    height: (isLying ? width : height) * MILLIMETRE,
    margin: (margins[size] ?? 3) * MILLIMETRE,
  };
}
