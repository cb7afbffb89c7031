/** Opens the system's print dialog for a PDF file. Browsers do not tell whether the user then printed, so the result is true. */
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
  await new Promise((resolve) => {
    frame.addEventListener('load', resolve, { once: true });
    document.body.append(frame);
  });
  frame.contentWindow?.focus();
  frame.contentWindow?.print();
  return true;
}
