/** The choices for the time until the app locks, in minutes. None is longer than the shop allows. */
export function lockChoices(shopMinutes: number): number[] {
  return [1, 2, 5, 10, 15, 30].filter((minutes) => shopMinutes < 1 || minutes < shopMinutes);
}
