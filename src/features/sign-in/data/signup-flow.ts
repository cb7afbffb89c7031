import type { OtpChallenge } from '#core/auth/auth-api.ts';
import { isJsonObject } from '#core/data/json.ts';
import { secureStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, type StateProvider, state } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';

/** What a new owner has told so far, from one page of signing up to the next. */
export interface SignupFlow {
  /** In international form. */
  readonly phone?: string;
  readonly challenge?: OtpChallenge;
  /** Proves the phone number. */
  readonly ticket?: string;
}

const key = 'tvx.auth.signup.v1';

/** As long as a proved number counts. */
const LIFETIME_MS = 15 * 60_000;

/** Nothing until it has been read: a phone may drop the page to show the SMS, and the new owner comes back with the code. */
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

/** Takes the new owner on from here; with nothing told, from the beginning. */
export function setSignup(ref: Pick<Ref, 'read' | 'set'>, flow: SignupFlow): void {
  ref.set(signupFlowProvider, flow);
  const store = ref.read(secureStoreProvider);
  const at = ref.read(deviceClockProvider)();
  void (flow.phone ? store.write(key, JSON.stringify({ at, flow })) : store.delete(key)).catch(() => {});
}

/** Whether a new owner proves their phone number with a code. */
export const signupNeedsCodeProvider = state('signupNeedsCode', () => true);
