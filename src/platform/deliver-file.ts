/**
 * Hands a file to the user, who saves or shares it. False when they change their mind.
 *
 *     if (await deliverFile(new File([bytes], 'clients.csv', { type: 'text/csv' }))) …
 */
export async function deliverFile(file: File): Promise<boolean> {
  // What a phone downloads ends up where few people look for it.
  const isPhone = matchMedia('(pointer: coarse)').matches;
  const shared = isPhone && navigator.canShare?.({ files: [file] }) ? await share(file) : undefined;
  return shared ?? save(file);
}

/** Nothing when this kind of file cannot be shared, or the tap that asked for it was too long ago. */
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
  // The browser reads it after this.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return true;
}
