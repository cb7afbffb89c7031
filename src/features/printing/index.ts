// What other features may use of this one.

export { printAutomatically } from './data/print-automatically.ts';
export type { PrintSubject } from './data/print-subject.ts';
export { PrintAfterIntake } from './screens/cases/print-after-intake.tsx';
export { printAfter, printCase, usePrintAction } from './screens/cases/print-case.tsx';
export { showPrintDialog } from './screens/print-dialog/print-dialog.tsx';
