import { argon2id } from 'hash-wasm';

export interface Argon2Input {
  readonly secret: string;
  readonly salt: Uint8Array;
  readonly memory: number;
  readonly iterations: number;
  readonly parallelism: number;
}

/** Argon2id of the secret in UTF-8, 32 bytes long. Keeps a processor busy for a moment. */
export function argon2({ secret, salt, memory, iterations, parallelism }: Argon2Input): Promise<Uint8Array> {
  return argon2id({
    password: secret,
    salt,
    parallelism,
    iterations,
    memorySize: memory,
    hashLength: 32,
    outputType: 'binary',
  });
}
