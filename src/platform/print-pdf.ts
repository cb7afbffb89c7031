import { deliverFile } from './deliver-file.ts';

/**
 * Opens the system's print dialog for a PDF. Browsers keep to themselves whether somebody then printed. Where they show no
 * PDF, the user gets the file, and false means that they changed their mind.
 */
export async function printPdf(file: File): Promise<boolean> {
  if (!navigator.pdfViewerEnabled) return deliverFile(file);
  const frame = document.createElement('iframe');
  frame.src = URL.createObjectURL(file);
  // A frame that is not displayed cannot be printed.
  Object.assign(frame.style, { position: 'fixed', width: '1px', height: '1px', opacity: '0', border: '0' });
  frame.tabIndex = -1;
  frame.ariaHidden = 'true';
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }));
  document.body.append(frame);
  await loaded;
  frame.contentWindow?.focus();
  frame.contentWindow?.print();
  // The dialog reads it for as long as it is open.
  setTimeout(() => {
    URL.revokeObjectURL(frame.src);
    frame.remove();
  }, 600_000);
  return true;
}
