import type { Argon2Input } from './argon2.ts';

type Costs = Pick<Argon2Input, 'memory' | 'iterations' | 'parallelism'>;

const usualCosts: Costs = { memory: 19_456, iterations: 2, parallelism: 1 };

export interface CredentialHasher {
  /** A text that can later confirm the secret, but does not contain it. */
  makeVerifier(secret: string): Promise<string>;
  check(secret: string, verifier: string): Promise<boolean>;
}

/** `hash` does the work. In the app, a worker runs it so that the screen stays responsive. */
export function credentialHasher(
  hash: (input: Argon2Input) => Promise<Uint8Array>,
  costs = usualCosts,
): CredentialHasher {
  return {
    async makeVerifier(secret) {
      const salt = crypto.getRandomValues(new Uint8Array(16));
      const hashed = await hash({ ...costs, secret, salt });
      const { memory, iterations, parallelism } = costs;
      return ['argon2id', memory, iterations, parallelism, toBase64(salt), toBase64(hashed)].join('$');
    },
    async check(secret, verifier) {
      const [scheme, memory, iterations, parallelism, salt, expected, ...rest] = verifier.split('$');
      const numbers = [memory, iterations, parallelism];
      if (scheme !== 'argon2id' || !numbers.every((number) => /^\d+$/.test(number ?? ''))) return false;
      if (salt === undefined || expected === undefined || rest.length > 0) return false;
      const [asMemory = 0, asIterations = 0, asParallelism = 0] = numbers.map(Number);
      const given = { memory: asMemory, iterations: asIterations, parallelism: asParallelism };
      return sameBytes(await hash({ ...given, secret, salt: fromBase64(salt) }), fromBase64(expected));
    },
  };
}

/** Takes the same time wherever the first difference is, so that timing reveals nothing. */
function sameBytes(a: Uint8Array, b: Uint8Array): boolean {
  let difference = a.length ^ b.length;
  for (let index = 0; index < b.length; index++) difference |= (a[index] ?? 0) ^ b[index]!;
  return difference === 0;
}

function toBase64(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes));
}

function fromBase64(text: string): Uint8Array {
  return Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0));
}
