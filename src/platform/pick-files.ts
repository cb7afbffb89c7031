interface PickOptions {
  /** The accepted kinds, as in a file input: `image/*`. */
  accept: string;
  multiple?: boolean;
  /** Opens the phone's camera instead of its files. */
  camera?: boolean;
}

/**
 * Lets the user pick files from this device. The list is empty if they cancel. Must be called directly from a tap.
 *
 *     const [file] = await pickFiles({ accept: '.csv' });
 */
export function pickFiles({ accept, multiple = false, camera = false }: PickOptions): Promise<File[]> {
  const input = document.createElement('input');
  Object.assign(input, {
    type: 'file',
    accept,
    multiple,
    ...(camera && { capture: 'environment' }),
    hidden: true,
  });
  // While somebody takes their time to choose, WebKit forgets a field that is not in the document.
  document.body.append(input);
  const chosen = new Promise<File[]>((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.addEventListener('cancel', () => resolve([]));
  });
  input.click();
  return chosen.finally(() => input.remove());
}
