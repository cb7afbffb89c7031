import { type UIEvent, useRef, useState } from 'react';

/** Whether a floating button shows its label: not while the user scrolls down, but when they scroll up or reach the top. */
export function useExtended(): [extended: boolean, onScroll: (event: UIEvent) => void] {
  const [extended, setExtended] = useState(true);
  const last = useRef({ box: null as EventTarget | null, top: 0 });
  return [
    extended,
    ({ target }) => {
      if (!(target instanceof Element)) return;
      const top = target.scrollTop;
      const before = last.current.box === target ? last.current.top : 0;
      last.current = { box: target, top };
      // At the end a list bounces back by itself, or has become shorter.
      const isAtEnd = () => top + target.clientHeight > target.scrollHeight - 1;
      if (top !== before) setExtended(top <= 0 || (top < before && !isAtEnd()));
    },
  ];
}
