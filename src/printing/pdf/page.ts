import type { Mark, TextMark } from '../layout/marks.ts';

/** A page with what is on it, in points. */
export interface Page {
  readonly width: number;
  readonly height: number;
  readonly marks: readonly Mark[];
  /** Under everything else, rising from corner to corner. Its place counts from the middle of the page. */
  readonly watermark?: TextMark | undefined;
}
