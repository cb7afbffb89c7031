/** How many lines are unpacked, and then stored, at a time. */
const AT_ONCE = 2000;

/** The lines of a packed text, some thousand at a time. Fails where the file is damaged. */
export async function* packedLines(file: Uint8Array): AsyncGenerator<string[], void> {
  const text = new Blob([file.slice()])
    .stream()
    .pipeThrough(new DecompressionStream('gzip'))
    .pipeThrough(new TextDecoderStream('utf-8', { fatal: true }))
    .getReader();
  let lines: string[] = [];
  let rest = '';
  for (;;) {
    const { done, value = '' } = await text.read();
    const parts = (rest + value).split('\n');
    rest = done ? '' : parts.pop()!;
    for (const line of parts) {
      if (!line) continue;
      lines.push(line);
      if (lines.length < AT_ONCE) continue;
      yield lines;
      lines = [];
    }
    if (done) break;
  }
  if (lines.length > 0) yield lines;
}
