let staysOpen = false;

/**
 * Has the browser ask before this window is closed or reloaded, while `isNeeded` returns true. Returns the function that ends
 * this.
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

/** Opens an address that starts another program. The browser reports that the page is being left, but it stays. */
export function leaveForProgram(address: string): void {
  staysOpen = true;
  location.assign(address);
  staysOpen = false;
}
