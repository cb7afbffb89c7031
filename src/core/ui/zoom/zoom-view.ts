export interface Point {
  readonly x: number;
  readonly y: number;
}

/** How content is shown in its box: its scale, and its distance from the box's corner. */
interface ZoomView extends Point {
  readonly scale: number;
}

export const wholeView: ZoomView = { scale: 1, x: 0, y: 0 };

const LARGEST = 8;

interface Movement {
  /** The point that was under the fingers or the pointer. */
  readonly from: Point;
  /** Where that point is now. */
  readonly to: Point;
  /** By how much the scale changes. */
  readonly factor?: number;
}

/** The view after a drag, a pinch or a turn of the wheel. The content always fills its box. */
export function moveView(
  view: ZoomView,
  { from, to, factor = 1 }: Movement,
  box: { readonly width: number; readonly height: number },
): ZoomView {
  const scale = Math.min(Math.max(view.scale * factor, 1), LARGEST);
  const place = (at: number, start: number, end: number, length: number) =>
    Math.min(0, Math.max(length * (1 - scale), end - (start - at) * (scale / view.scale)));
  return {
    scale,
    x: place(view.x, from.x, to.x, box.width),
    y: place(view.y, from.y, to.y, box.height),
  };
}
