/** Whether the device has a network, and whether data on it are charged by the megabyte. */
export interface Connectivity {
  isOnline(): boolean;
  /** Whether it is Wi-Fi or a cable. */
  isUnmetered(): boolean;
  /** Calls `changed` when the network comes or goes. Returns the function that ends this. */
  watch(changed: () => void): () => void;
}

interface NetworkInformation extends EventTarget {
  readonly type?: string;
  readonly saveData?: boolean;
}

/** What the browser knows. If it does not tell the kind of network, it runs on a desktop, where data is rarely metered. */
export function browserConnectivity(): Connectivity {
  const { connection } = navigator as { connection?: NetworkInformation };
  return {
    isOnline: () => navigator.onLine,
    isUnmetered: () =>
      navigator.onLine && ['wifi', 'ethernet', undefined].includes(connection?.type) && !connection?.saveData,
    watch(changed) {
      const end = new AbortController();
      const { signal } = end;
      for (const event of ['online', 'offline']) window.addEventListener(event, changed, { signal });
      connection?.addEventListener('change', changed, { signal });
      return () => end.abort();
    },
  };
}

export function memoryConnectivity(): Connectivity & { set(online: boolean): void } {
  const watchers = new Set<() => void>();
  let online = true;
  return {
    isOnline: () => online,
    isUnmetered: () => online,
    watch(changed) {
      watchers.add(changed);
      return () => watchers.delete(changed);
    },
    set(next) {
      online = next;
      for (const changed of watchers) changed();
    },
  };
}
