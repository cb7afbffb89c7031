interface Box {
  readonly top: number;
  readonly bottom: number;
}

/**
 * How far above the window's bottom a snack bar covers nothing that people press right after an action: no footer with
 * its buttons, no filled button, no pad that they sign on, and nothing else that is marked `data-keep-clear`.
 */
export function heightToClear(): number {
  const boxes = [...document.querySelectorAll('footer, [data-keep-clear]')].map((element) =>
    element.getBoundingClientRect(),
  );
  return innerHeight - lowestFreeEdge(boxes, innerHeight);
}

/** Room for two lines and the gap under them. */
const ROOM = 80;

export function lowestFreeEdge(boxes: readonly Box[], bottom: number): number {
  return [...boxes]
    .sort((a, b) => b.bottom - a.bottom)
    .reduce((edge, box) => (box.bottom > edge - ROOM && box.top < edge ? box.top : edge), bottom);
}
