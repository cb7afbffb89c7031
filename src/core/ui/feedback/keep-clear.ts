interface Box {
  readonly top: number;
  readonly bottom: number;
}

/**
 * How far above the window's bottom a snack bar covers nothing that people need right after an action: no buttons of a
 * footer, no filled button, no pad that they sign on, no question of a dialog, and nothing else that is marked
 * `data-keep-clear`. On a wide screen it lies between the buttons of a footer, and leaves the page free.
 */
export function heightToClear(snackBar: Element | null): number {
  if (!snackBar) return 0;
  const { left, right } = snackBar.getBoundingClientRect();
  const isInTheWay = (element: Element) => {
    const box = element.getBoundingClientRect();
    return box.left < right && box.right > left;
  };
  const footers = [...document.querySelectorAll('footer')].filter((footer) =>
    [...footer.querySelectorAll('button')].some(isInTheWay),
  );
  const others = [...document.querySelectorAll('[data-keep-clear]')].filter(isInTheWay);
  const boxes = [...footers, ...others].map((element) => element.getBoundingClientRect());
  return innerHeight - lowestFreeEdge(boxes, innerHeight);
}

/** Room for two lines and the gap under them. */
const ROOM = 80;

export function lowestFreeEdge(boxes: readonly Box[], bottom: number): number {
  return [...boxes]
    .sort((a, b) => b.bottom - a.bottom)
    .reduce((edge, box) => (box.bottom > edge - ROOM && box.top < edge ? box.top : edge), bottom);
}
