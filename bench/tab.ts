/*
 * Opens a WebSocket to a tab's debugger address and hands back functions that share this one
 * socket. Each command gets its own number and waits in a map under it, until the answer with the
 * same number settles its promise. Running a function builds on that: its source text goes out in
 * a command, and its value comes back as JSON.
 */
import { WebSocket } from 'ws';

export interface Tab {
  /** Gives the browser a command of its own protocol. */
  readonly send: (method: string, params?: object) => Promise<unknown>;
  /** Runs a function in the page. It can only use what the page has. */
  readonly run: <T, A extends readonly unknown[]>(work: (...args: A) => T, ...args: A) => Promise<Awaited<T>>;
  readonly close: () => void;
}

interface Answer {
  readonly id: number;
  readonly result: unknown;
  readonly error?: { readonly message: string };
}

interface Evaluated<T> {
  readonly result: { readonly value: T };
  readonly exceptionDetails?: {
    readonly text: string;
    readonly exception?: { readonly description?: string };
  };
}

/** Controls a tab without listening to what it does, which would slow it down. */
export async function connectToTab(webSocketDebuggerUrl: string): Promise<Tab> {
  const socket = new WebSocket(webSocketDebuggerUrl, { perMessageDeflate: false });
  await new Promise((resolve, reject) => socket.once('open', resolve).once('error', reject));
  const waiting = new Map<number, (answer: Answer) => void>();
  socket.on('message', (data) => {
    const answer = JSON.parse(String(data)) as Answer;
    // The protocol's events carry no id, so they find no entry here and are dropped.
    waiting.get(answer.id)?.(answer);
    waiting.delete(answer.id);
  });
  let latest = 0;
  const send: Tab['send'] = (method, params = {}) =>
    new Promise((resolve, reject) => {
      const id = ++latest;
      waiting.set(id, ({ result, error }) =>
        error ? reject(new Error(`${method}: ${error.message}`)) : resolve(result),
      );
      socket.send(JSON.stringify({ id, method, params }));
    });
  return {
    send,
    close: () => socket.close(),
    run: async <T, A extends readonly unknown[]>(
      work: (...args: A) => T,
      ...args: A
    ): Promise<Awaited<T>> => {
      // The function travels as text and loses the variables around it: `(a) => a + 1` with 2
      // becomes `((a) => a + 1)(...[2])`.
      const expression = `(${work})(...${JSON.stringify(args)})`;
      const told = await send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true });
      const { result, exceptionDetails: failure } = told as Evaluated<Awaited<T>>;
      // A throw in the page is no protocol error: the command succeeds and only its details tell.
      if (failure) throw new Error(failure.exception?.description ?? failure.text);
      return result.value;
    },
  };
}
