/** What the guided tour points at, one after the other. */
export const tourSteps = ['scan', 'newCase', 'cases', 'sync', 'settings'] as const;

export type TourStep = (typeof tourSteps)[number];

/**
 * Marks a control of the shell as what a step of the guided tour points at. Of several, the tour takes the one in sight.
 *
 *     <button {...tourTarget('scan')}>
 */
export const tourTarget = (step: TourStep | undefined) => ({ 'data-tour': step });
