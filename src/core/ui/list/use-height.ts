import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

/** The height of an element, such as that of the totals above the rows; 0 while it is missing. */
export function useHeight(): [element: RefObject<HTMLDivElement | null>, height: number] {
  const element = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => setHeight(element.current?.offsetHeight ?? 0));
  return [element, height];
}
