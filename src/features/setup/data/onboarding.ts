import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { dataIn, done } from '#core/api/own-answer.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { numberOf, objectOf, objectsOf, textOf, timeOf } from '#core/data/json-values.ts';
import { live, service } from '#core/providers/index.ts';
import { type OnboardingStep, onboardingStep } from './steps.ts';

/** The progress of a shop's set-up, and its answers so far. Stored on the server. */
export interface OnboardingState {
  readonly resumeStep: OnboardingStep;
  readonly completedAt: number | undefined;
  /** The answers by step, with the server's field names. */
  readonly values: JsonObject;
  readonly presets: readonly DeviceCategoryPreset[];
}

/** A kind of device that the shop can choose to repair. */
export interface DeviceCategoryPreset {
  readonly key: string;
  readonly name: string;
  /** How many common faults are added with it. */
  readonly problems: number;
  readonly defaultWarrantyDays: number;
}

const path = '/api/v1/onboarding';
/** Requests are not repeated automatically, because the user is waiting and can try again. */
const impatient = { once: true, timeout: 15_000 };

export const onboardingRepositoryProvider = service('onboardingRepository', (ref) => {
  const client = ref.watch(apiClientProvider);
  return {
    load: () => client.call({ path, read: readOnboarding }),
    /** Skipped steps are sent without data. */
    async saveStep(step: OnboardingStep, data: JsonObject, skipped: boolean): Promise<void> {
      const body = { data: skipped ? {} : data, skipped };
      await client.call({ method: 'PUT', path: `${path}/steps/${step}`, body, ...impatient, read: done });
    },
    async complete(): Promise<void> {
      await client.call({ method: 'POST', path: `${path}/complete`, ...impatient, read: done });
    },
  };
});

export const onboardingProgressProvider = live('onboardingProgress', (ref) =>
  ref.watch(onboardingRepositoryProvider).load(),
);

export function readOnboarding(answer: unknown): OnboardingState {
  const state = dataIn(answer);
  return {
    resumeStep: onboardingStep(state.resume_step) ?? 'shop',
    completedAt: timeOf(state.completed_at),
    values: objectOf(state.values),
    presets: objectsOf(state.presets).map((preset) => {
      const key = required(preset, 'key', 'text');
      return {
        key,
        name: textOf(preset.name) ?? key,
        problems: Math.trunc(numberOf(preset.problems) ?? 0),
        defaultWarrantyDays: Math.trunc(numberOf(preset.default_warranty_days) ?? 0),
      };
    }),
  };
}
