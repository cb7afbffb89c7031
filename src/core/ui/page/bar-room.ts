const SLOT = 48;
const TITLE = 120;

interface BarContent {
  width: number;
  hasBack: boolean;
  /** Controls that stand in the bar in any case. */
  fixed: number;
}

/** How many more icons a phone's bar takes, beside the 120 px that its title needs. */
export function barRoom({ width, hasBack, fixed }: BarContent): number {
  const start = hasBack ? 56 : 16;
  return Math.max(0, Math.floor((width - start - TITLE) / SLOT) - fixed);
}
