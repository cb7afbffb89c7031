import type { Mark, TextMark } from '../layout/marks.ts';

/** A page with its marks. Lengths are in points. */
export interface Page {
  readonly width: number;
  readonly height: number;
  readonly marks: readonly Mark[];
  /** Drawn diagonally behind everything else. Its position is relative to the middle of the page. */
  readonly watermark?: TextMark | undefined;
}
