/** A step of a stack trace in the form that crash-reporting services expect. */
interface StackFrame {
  readonly function?: string;
  readonly filename: string;
  readonly lineno: number;
  readonly colno: number;
}

/** `at save (http://…/index.js:1:20)` in Chromium, `save@http://…/index.js:1:20` elsewhere. */
const step = /^\s*(?:at )?(?:(.*?)(?: \(|@))?(\w+:\/\/\S+?):(\d+):(\d+)\)?$/;

/** The steps of an error's stack trace, the outermost first. */
export function stackFrames({ stack = '' }: Error): StackFrame[] {
  return stack
    .split('\n')
    .flatMap((line): StackFrame[] => {
      const [, name, address, lineno, colno] = step.exec(line) ?? [];
      if (!address) return [];
      return [
        {
          ...(name && { function: name }),
          // Without the host and port, which differ between devices and would make the same error look different.
          filename: address.replace(/^\w+:\/\/[^/]*/, 'app://'),
          lineno: Number(lineno),
          colno: Number(colno),
        },
      ];
    })
    .reverse();
}
