// The screens and components that other features show, and the paths to them.

export { PrintAfterIntake } from './screens/cases/print-after-intake.tsx';
export { caseReceipt, printAfter, printCase, usePrintAction } from './screens/cases/print-case.tsx';
export { printAutomatically } from './screens/print-automatically.ts';
export { DocumentPreview } from './screens/print-dialog/document-preview.tsx';
export { PrintDialog, showPrintDialog, showPrintModal } from './screens/print-dialog/print-dialog.tsx';
export { printAfterSale, printSale, saleReceipt } from './screens/print-sale.ts';
