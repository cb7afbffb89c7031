/** Whether the device has a network, and one that costs nothing by the megabyte. */
export interface Connectivity {
  isOnline(): boolean;
  /** Wi-Fi or a cable. */
  isUnmetered(): boolean;
  /** Calls back when the network comes or goes; what it returns ends that. */
  watch(changed: () => void): () => void;
}

interface NetworkInformation extends EventTarget {
  readonly type?: string;
  readonly saveData?: boolean;
}

/** What the browser knows. One that does not tell the kind of network is on a desktop, where it is rarely metered. */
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
