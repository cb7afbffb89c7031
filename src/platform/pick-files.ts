interface PickOptions {
  /** The kinds offered, as a file input names them: `image/*`. */
  accept: string;
  multiple?: boolean;
  /** Opens the camera of a phone in place of its files. */
  camera?: boolean;
}

/**
 * Asks for files of this device; none when the user changes their mind. Must be called right from a tap.
 *
 *     const [file] = await pickFiles({ accept: '.csv' });
 */
export function pickFiles({ accept, multiple = false, camera = false }: PickOptions): Promise<File[]> {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', accept, multiple, ...(camera && { capture: 'environment' }) });
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.addEventListener('cancel', () => resolve([]));
    input.click();
  });
}
