/** Opens the system's print dialog for what a frame shows, and gives the keyboard back. It would stay where nobody sees it. */
export function printFrame(frame: HTMLIFrameElement): void {
  const focused = document.activeElement as HTMLElement | null;
  frame.contentWindow?.focus();
  frame.contentWindow?.print();
  frame.blur();
  focused?.focus({ preventScroll: true });
}
