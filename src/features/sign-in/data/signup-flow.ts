import type { OtpChallenge } from '#core/auth/auth-api.ts';
import { isJsonObject } from '#core/data/json.ts';
import { secureStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, type StateProvider, state } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';

/** What a new owner has entered so far on the pages of the sign-up. */
export interface SignupFlow {
  /** In international form. */
  readonly phone?: string;
  readonly challenge?: OtpChallenge;
  /** Proves that the phone number is theirs. */
  readonly ticket?: string;
}

const key = 'tvx.auth.signup.v1';

/** The server accepts a proved number for this long. */
const LIFETIME_MS = 15 * 60_000;

/**
 * Undefined until it has been read. It is stored, because a phone may close the page while its user reads the SMS with
 * the code.
 */
export const signupFlowProvider: StateProvider<SignupFlow | undefined> = state('signupFlow', (ref) => {
  void readFlow(ref)
    .catch(() => ({}))
    .then((left) => ref.set(signupFlowProvider, (flow) => flow ?? left));
  return undefined;
});

async function readFlow(ref: Pick<Ref, 'read'>): Promise<SignupFlow> {
  const left: unknown = JSON.parse((await ref.read(secureStoreProvider).read(key)) ?? '{}');
  const isRecent = isJsonObject(left) && Number(left.at) > ref.read(deviceClockProvider)() - LIFETIME_MS;
  return isRecent ? (left.flow as SignupFlow) : {};
}

/** Stores the progress of the sign-up. An empty object starts from the beginning. */
export function setSignup(ref: Pick<Ref, 'read' | 'set'>, flow: SignupFlow): void {
  ref.set(signupFlowProvider, flow);
  const store = ref.read(secureStoreProvider);
  const at = ref.read(deviceClockProvider)();
  void (flow.phone ? store.write(key, JSON.stringify({ at, flow })) : store.delete(key)).catch(() => {});
}

/** Whether new owners must confirm their phone number with a code. */
export const signupNeedsCodeProvider = state('signupNeedsCode', () => true);
