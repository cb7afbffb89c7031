/*
 * Turns pointer, wheel and double click events into movements for `moveView`, and shows the
 * resulting view as a CSS transform. Pointers that are down are kept in a map; each move compares
 * their positions before and after, which gives the drag and the pinch.
 */
import { type MouseEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { sumOf } from '#core/data/group-by.ts';
import { moveView, type Point, wholeView } from './zoom-view.ts';
import styles from './zoomable.module.css';

/**
 * Lets users enlarge the content with two fingers, the wheel or a double click, and then move it. It fills the box around it.
 *
 *     <div className={styles.viewer}><Zoomable><Photo … /></Zoomable></div>
 */
export function Zoomable({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  const [view, setView] = useState(wholeView);
  // Positions by pointer id, measured from the corner of the box. A ref, since a change here alone
  // need not render anything.
  const fingers = useRef(new Map<number, Point>());
  const isClose = view.scale > 1;

  function move(from: Point, to: Point, factor?: number) {
    const { width, height } = box.current!.getBoundingClientRect();
    // Starts from the current view, so that several events before the next render add up.
    setView((current) => moveView(current, { from, to, factor }, { width, height }));
  }
  function pointOf({ clientX, clientY }: MouseEvent): Point {
    const { left, top } = box.current!.getBoundingClientRect();
    return { x: clientX - left, y: clientY - top };
  }

  function follow(event: PointerEvent) {
    // Copied before the map changes below, as the movement is the difference between the two.
    const before = [...fingers.current.values()];
    // A mouse that hovers without a pressed button is not in the map.
    if (!fingers.current.has(event.pointerId)) return;
    fingers.current.set(event.pointerId, pointOf(event));
    // At scale 1 a single finger has nothing to move. Its position is stored all the same, so that
    // a pinch starts from the right place when a second finger comes.
    if (!isClose && before.length < 2) return;
    // Follows the pointer even outside the box.
    box.current!.setPointerCapture(event.pointerId);
    const after = [...fingers.current.values()];
    // If fingers at x = 100 and 200 become 100 and 250, the middle goes from 150 to 175 and the
    // scale grows by 150 / 100 = 1.5. With three or more fingers, the content only moves.
    move(middleOf(before), middleOf(after), before.length === 2 ? spread(after) / spread(before) : 1);
  }
  const letGo = (event: PointerEvent) => void fingers.current.delete(event.pointerId);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: nothing is hidden from whoever cannot zoom
    <div
      ref={box}
      className={isClose ? `${styles.box} ${styles.close}` : styles.box}
      onPointerDown={(event) => fingers.current.set(event.pointerId, pointOf(event))}
      onPointerMove={follow}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onPointerLeave={letGo}
      onWheel={(event) => move(pointOf(event), pointOf(event), 1.002 ** -event.deltaY)}
      onDoubleClick={(event) => move(pointOf(event), pointOf(event), isClose ? 1 / view.scale : 2.5)}
    >
      <div
        className={styles.content}
        style={{ transform: `translate(${view.x}px, ${view.y}px) scale(${view.scale})` }}
      >
        {children}
      </div>
    </div>
  );
}

/**
 * Needs at least one point, as it divides by their number.
 */
function middleOf(points: readonly Point[]): Point {
  const sum = (axis: 'x' | 'y') => sumOf(points, (point) => point[axis]);
  return { x: sum('x') / points.length, y: sum('y') / points.length };
}

/**
 * At least 1, so that fingers at the same spot cause no division by zero.
 */
function spread([a, b]: readonly Point[]): number {
  return a && b ? Math.max(1, Math.hypot(a.x - b.x, a.y - b.y)) : 1;
}
