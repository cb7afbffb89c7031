import { sumOf } from '#core/data/group-by.ts';
import type { Mark } from './marks.ts';

/** A horizontal strip of the paper with its marks. Pages can only break between strips. */
export interface Strip {
  readonly height: number;
  readonly marks: readonly Mark[];
}

export function blank(height: number): Strip {
  return { height, marks: [] };
}

export function heightOf(strips: readonly Strip[]): number {
  return sumOf(strips, ({ height }) => height);
}

export function moved(marks: readonly Mark[], x: number, y: number): Mark[] {
  return marks.map((mark) => ({ ...mark, x: mark.x + x, y: mark.y + y }));
}

/** Joins strips to one that cannot be divided between pages. */
export function joinedStrips(strips: readonly Strip[]): Strip {
  let height = 0;
  const marks: Mark[] = [];
  for (const strip of strips) {
    marks.push(...moved(strip.marks, 0, height));
    height += strip.height;
  }
  return { height, marks };
}

/** Lines of text, and their distance from the left. */
export interface Column {
  readonly x: number;
  readonly strips: readonly Strip[];
}

/** Puts columns next to each other. Shorter ones are aligned at the top or the bottom. */
export function beside(columns: readonly Column[], align: 'top' | 'bottom' = 'top'): Strip[] {
  const length = Math.max(0, ...columns.map(({ strips }) => strips.length));
  return Array.from({ length }, (_, line) => {
    const parts = columns.map(({ x, strips }) => {
      const strip = strips[align === 'top' ? line : line - length + strips.length];
      return { height: strip?.height ?? 0, marks: moved(strip?.marks ?? [], x, 0) };
    });
    return {
      height: Math.max(...parts.map(({ height }) => height)),
      marks: parts.flatMap(({ marks }) => marks),
    };
  });
}

/** Moves everything to the opposite side. The marks themselves are not mirrored. */
export function mirrored(strip: Strip, width: number): Strip {
  return { ...strip, marks: strip.marks.map((mark) => ({ ...mark, x: width - mark.x - mark.width })) };
}
