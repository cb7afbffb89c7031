/**
 * Settings of this device that are not secret, as texts by key. All are loaded before the app starts, so reading is immediate.
 */
export interface PreferencesStore {
  read(key: string): string | undefined;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
  keys(): readonly string[];
}

export function memoryPreferencesStore(entries: Record<string, string> = {}): PreferencesStore {
  const values = new Map(Object.entries(entries));
  return {
    read: (key) => values.get(key),
    write: async (key, value) => void values.set(key, value),
    delete: async (key) => void values.delete(key),
    keys: () => [...values.keys()],
  };
}
