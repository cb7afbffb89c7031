// What other features may use of this one.

export { printAll } from './data/print-all.ts';
export { printAutomatically } from './data/print-automatically.ts';
export type { HandedOut, Paper, PrintSubject } from './data/print-subject.ts';
export { PrintAfterIntake } from './screens/cases/print-after-intake.tsx';
export { printAfter, printCase, usePrintAction } from './screens/cases/print-case.tsx';
export { PrintDialog, showPrintDialog, showPrintModal } from './screens/print-dialog/print-dialog.tsx';
