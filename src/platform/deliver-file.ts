/**
 * Gives the user a file, to save or share. False if they cancel.
 *
 *     if (await deliverFile(new File([bytes], 'clients.csv', { type: 'text/csv' }))) …
 */
export async function deliverFile(file: File): Promise<boolean> {
  // On a phone, few people find what was downloaded.
  const isPhone = matchMedia('(pointer: coarse)').matches;
  const shared = isPhone && navigator.canShare?.({ files: [file] }) ? await share(file) : undefined;
  return shared ?? save(file);
}

/** Undefined if this kind of file cannot be shared, or too much time has passed since the tap. */
async function share(file: File): Promise<boolean | undefined> {
  try {
    await navigator.share({ files: [file] });
    return true;
  } catch (error) {
    return error instanceof DOMException && error.name === 'AbortError' ? false : undefined;
  }
}

function save(file: File): true {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = file.name;
  link.click();
  // The browser only reads the file after the click.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return true;
}
