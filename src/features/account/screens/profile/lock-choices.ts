/** The minutes after which a member may have the app locked: never more than the shop wants. */
export function lockChoices(shopMinutes: number): number[] {
  return [1, 2, 5, 10, 15, 30].filter((minutes) => shopMinutes < 1 || minutes < shopMinutes);
}
