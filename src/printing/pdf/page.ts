import type { Mark, TextMark } from '../layout/marks.ts';

/** A page with what is on it, in points. */
export interface Page {
  readonly width: number;
  readonly height: number;
  readonly marks: readonly Mark[];
  /** Under everything else, from corner to corner. */
  readonly watermark?: TextMark | undefined;
}
