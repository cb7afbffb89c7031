interface Box {
  readonly top: number;
  readonly bottom: number;
}

/**
 * How far above the window's bottom the snack bar must be, so that it covers nothing that people need after an action: buttons
 * at the foot, filled buttons, signature pads, questions in dialogs, the field in use, and everything marked `data-keep-clear`.
 * On a wide screen it fits between the buttons at the foot, and the page stays free.
 */
export function heightToClear(snackBar: Element | null): number {
  if (!snackBar) return 0;
  const { left, right } = snackBar.getBoundingClientRect();
  const isInTheWay = (element: Element) => {
    const box = element.getBoundingClientRect();
    // A dialog that is closing takes its buttons with it.
    return box.left < right && box.right > left && !element.closest('[data-ending-style]');
  };
  const footers = [...document.querySelectorAll('footer')].filter((footer) =>
    [...footer.querySelectorAll('button')].some(isInTheWay),
  );
  const others = [...document.querySelectorAll('[data-keep-clear], :read-write:focus')].filter(isInTheWay);
  const boxes = [...footers, ...others].map((element) => element.getBoundingClientRect());
  return innerHeight - lowestFreeEdge(boxes, innerHeight);
}

/** Room for two lines and the gap below them. */
const ROOM = 80;

export function lowestFreeEdge(boxes: readonly Box[], bottom: number): number {
  return [...boxes]
    .sort((a, b) => b.bottom - a.bottom)
    .reduce((edge, box) => (box.bottom > edge - ROOM && box.top < edge ? box.top : edge), bottom);
}
