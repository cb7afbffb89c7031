/** A place on the screen, in pixels from its upper left corner. */
export interface Area {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

interface BubblePlace {
  readonly left: number;
  readonly width: number;
  /** Where it hangs under what it explains, or else stands over it. */
  readonly side: 'below' | 'above';
  /** Its edge on that side. */
  readonly edge: number;
}

const MARGIN = 16;
const GAP = 12;

/** Leaves some air around what the tour points at. */
export function spotlight({ left, top, width, height }: Area): Area {
  return { left: left - 6, top: top - 6, width: width + 12, height: height + 12 };
}

/** Puts the bubble beside the spotlight, on the side where the screen has more room. */
export function bubblePlace(light: Area, screen: { width: number; height: number }): BubblePlace {
  const width = Math.min(Math.max(screen.width - 2 * MARGIN, 0), 320);
  const centred = light.left + light.width / 2 - width / 2;
  const left = Math.max(MARGIN, Math.min(centred, screen.width - width - MARGIN));
  const below = light.top + light.height / 2 < screen.height / 2;
  return {
    left,
    width,
    side: below ? 'below' : 'above',
    edge: below ? light.top + light.height + GAP : light.top - GAP,
  };
}
