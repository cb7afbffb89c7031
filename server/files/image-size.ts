interface Size {
  readonly width: number;
  readonly height: number;
}

/** The size of a PNG or JPEG picture, read from its header. Undefined for other files. */
export function imageSize(bytes: Uint8Array): Size | undefined {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  try {
    if (view.getUint32(0) === 0x89504e47) return { width: view.getUint32(16), height: view.getUint32(20) };
    if (view.getUint16(0) !== 0xffd8) return undefined;
    // A JPEG file is a list of segments, each with its length. One of them holds the size.
    for (let at = 2; ; at += 2 + view.getUint16(at + 2)) {
      const marker = view.getUint16(at);
      const holdsSize = marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker);
      if (holdsSize) return { width: view.getUint16(at + 7), height: view.getUint16(at + 5) };
    }
  } catch {
    // The file is cut off.
    return undefined;
  }
}
