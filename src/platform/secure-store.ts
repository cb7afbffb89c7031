/** The device's secrets, as texts by key, protected by the operating system. */
export interface SecureStore {
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

export function memorySecureStore(entries: Record<string, string> = {}): SecureStore {
  const values = new Map(Object.entries(entries));
  return {
    read: async (key) => values.get(key),
    write: async (key, value) => void values.set(key, value),
    delete: async (key) => void values.delete(key),
  };
}
