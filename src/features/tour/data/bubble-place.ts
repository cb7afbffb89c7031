/** An area of the screen, in pixels from the top left corner. */
export interface Area {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

interface BubblePlace {
  readonly left: number;
  readonly width: number;
  /** Whether the bubble is below or above the explained element. */
  readonly side: 'below' | 'above';
  /** The position of its edge next to the element. */
  readonly edge: number;
}

const MARGIN = 16;
const GAP = 12;

/** The explained element with some space around it. */
export function spotlight({ left, top, width, height }: Area): Area {
  return { left: left - 6, top: top - 6, width: width + 12, height: height + 12 };
}

/** Places the bubble below or above the spotlight, where there is more space. Larger text makes it wider. */
export function bubblePlace(
  light: Area,
  screen: { width: number; height: number },
  textScale = 1,
): BubblePlace {
  const width = Math.min(Math.max(screen.width - 2 * MARGIN, 0), 320 * textScale);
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
