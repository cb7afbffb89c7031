import { printFrame } from './print-frame.ts';

const LONGEST_MS = 5000;

/**
 * Opens the system's print dialog for a PDF file. False if this browser shows no PDF within a page, and so cannot print one.
 * Browsers do not tell whether the user then printed.
 */
export async function printPdf(file: Blob, title: string): Promise<boolean> {
  // Removed here, as browsers do not tell when they have finished printing.
  const id = 'printed-pdf';
  document.getElementById(id)?.remove();
  const frame = document.createElement('iframe');
  frame.id = id;
  // A hidden frame cannot be printed.
  frame.style.cssText = 'position: fixed; width: 1px; height: 1px; border: 0; opacity: 0';
  frame.tabIndex = -1;
  frame.ariaHidden = 'true';
  frame.title = title;
  frame.src = URL.createObjectURL(file);
  const isShown = await new Promise<boolean>((resolve) => {
    frame.addEventListener('load', () => resolve(true), { once: true });
    setTimeout(() => resolve(false), LONGEST_MS);
    document.body.append(frame);
  });
  if (!isShown) {
    frame.remove();
    return false;
  }
  printFrame(frame);
  return true;
}
