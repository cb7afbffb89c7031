// What other features may use of this one.

export type { PrintSubject } from './data/print-subject.ts';
export { PrintAfterIntake } from './screens/cases/print-after-intake.tsx';
export { printAfter, printCase, usePrintAction } from './screens/cases/print-case.tsx';
export { printAutomatically } from './screens/print-automatically.ts';
export { PrintDialog, showPrintDialog, showPrintModal } from './screens/print-dialog/print-dialog.tsx';
export { printAfterSale, printSale } from './screens/print-sale.ts';
