/** The things that the guided tour points at, in order. */
export const tourSteps = ['scan', 'newCase', 'cases', 'sync', 'settings'] as const;

export type TourStep = (typeof tourSteps)[number];

/**
 * Marks a control for a step of the guided tour. If several have the same mark, the tour uses the visible one.
 *
 *     <button {...tourTarget('scan')}>
 */
export const tourTarget = (step: TourStep | undefined) => ({ 'data-tour': step });
