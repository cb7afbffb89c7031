/** A step of a stack trace, as crash-reporting services read it. */
interface StackFrame {
  readonly function?: string;
  readonly filename: string;
  readonly lineno: number;
  readonly colno: number;
}

/** `at save (http://…/index.js:1:20)` in Chromium, `save@http://…/index.js:1:20` elsewhere. */
const step = /^\s*(?:at )?(?:(.*?)(?: \(|@))?(\w+:\/\/\S+?):(\d+):(\d+)\)?$/;

/** The steps of an error's stack, the outermost first. */
export function stackFrames({ stack = '' }: Error): StackFrame[] {
  return stack
    .split('\n')
    .flatMap((line): StackFrame[] => {
      const [, name, address, lineno, colno] = step.exec(line) ?? [];
      if (!address) return [];
      return [
        {
          ...(name && { function: name }),
          // The port of this device's page says nothing, and would tell apart what is the same.
          filename: address.replace(/^\w+:\/\/[^/]*/, 'app://'),
          lineno: Number(lineno),
          colno: Number(colno),
        },
      ];
    })
    .reverse();
}
