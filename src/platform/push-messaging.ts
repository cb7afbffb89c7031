/** A message from the server to a device whose app may be asleep. All values are texts. */
export type PushData = Readonly<Record<string, string>>;

/** The phone's own messaging service. */
export interface PushMessaging {
  /** Asks the user whether messages may be shown. */
  askPermission(): Promise<boolean>;
  /** Identifies this device to the server. Undefined if the messaging service cannot be reached. */
  token(): Promise<string | undefined>;
  /** The notification that started the app, if one did. */
  startedBy(): Promise<PushData | undefined>;
  /** Shows a message that arrived while the app is open. It replaces an earlier one with the same tag. */
  show(notice: { tag: string; title: string; body: string; data: PushData }): Promise<void>;
  /** These return the function that ends the subscription. */
  onToken(listener: (token: string) => void): () => void;
  onMessage(listener: (data: PushData) => void): () => void;
  onOpened(listener: (data: PushData) => void): () => void;
}

export interface MemoryPushMessaging extends PushMessaging {
  readonly shown: { tag: string; title: string; body: string; data: PushData }[];
  renewToken(token: string): void;
  /** Simulates a message that arrives while the app is open. */
  receive(data: PushData): void;
  /** Simulates a tap on a notification. */
  open(data: PushData): void;
}

/** For tests: nothing is sent or shown. */
export function memoryPushMessaging(start?: PushData): MemoryPushMessaging {
  const tokens = listeners<string>();
  const messages = listeners<PushData>();
  const opened = listeners<PushData>();
  const shown: MemoryPushMessaging['shown'] = [];
  let current = 'token';
  return {
    shown,
    askPermission: async () => true,
    token: async () => current,
    startedBy: async () => start,
    show: async (notice) => void shown.push(notice),
    onToken: tokens.add,
    onMessage: messages.add,
    onOpened: opened.add,
    renewToken(token) {
      current = token;
      tokens.tell(token);
    },
    receive: messages.tell,
    open: opened.tell,
  };
}

function listeners<T>() {
  const all = new Set<(value: T) => void>();
  return {
    add(listener: (value: T) => void) {
      all.add(listener);
      return () => void all.delete(listener);
    },
    tell(value: T) {
      for (const listener of all) listener(value);
    },
  };
}
