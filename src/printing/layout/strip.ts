import { sumOf } from '#core/data/group-by.ts';
import type { Mark } from './marks.ts';

/** Some height of the paper, over its whole width, with what is on it. Pages break between strips. */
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

/** Several strips as one, which no page breaks. */
export function joined(strips: readonly Strip[]): Strip {
  let height = 0;
  const marks: Mark[] = [];
  for (const strip of strips) {
    marks.push(...moved(strip.marks, 0, height));
    height += strip.height;
  }
  return { height, marks };
}

/** Lines, and how far to the right they begin. */
export interface Column {
  readonly x: number;
  readonly strips: readonly Strip[];
}

/** Columns side by side, line by line. Those with fewer lines begin at the top, or end at the bottom. */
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

/** The other way round: what was at the left edge is at the right one. Each mark itself stays as it is. */
export function mirrored(strip: Strip, width: number): Strip {
  return { ...strip, marks: strip.marks.map((mark) => ({ ...mark, x: width - mark.x - mark.width })) };
}
