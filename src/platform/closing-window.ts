let staysOpen = false;

/**
 * Has the browser ask before this window is closed or loaded again while `isNeeded`. What it gives back ends that.
 *
 *     const end = askBeforeClosing(() => unsaved.length > 0);
 */
export function askBeforeClosing(isNeeded: () => boolean): () => void {
  const ask = (event: Event) => {
    if (!staysOpen && isNeeded()) event.preventDefault();
  };
  addEventListener('beforeunload', ask);
  return () => removeEventListener('beforeunload', ask);
}

/** Goes to an address that another program takes: the browser thinks that the page is left, but it stays. */
export function leaveForProgram(address: string): void {
  staysOpen = true;
  location.assign(address);
  staysOpen = false;
}
