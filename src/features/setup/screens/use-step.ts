import { withFormNames } from '#core/api/refused-fields.ts';
import type { JsonObject } from '#core/data/json.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { shopIdentityProvider } from '#core/shop/shop-identity.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { type FormOf, useForm } from '#core/ui/form/use-form.ts';
import { onboardingProgressProvider, onboardingRepositoryProvider } from '../data/onboarding.ts';
import type { OnboardingStep } from '../data/steps.ts';

interface StepRules<T> {
  step: OnboardingStep;
  check?: (values: T) => Problems<T>;
  /** Converts the form's values to the server's data. */
  data: (values: T) => JsonObject;
  /** The form's fields by the server's names. */
  fields?: Readonly<Record<string, keyof T & string>>;
  /** Called after the step was saved or skipped. */
  onDone: () => void;
}

export interface StepInUse<T> {
  readonly step: OnboardingStep;
  readonly form: FormOf<T>;
  readonly skip: { readonly run: () => void; readonly busy: boolean; readonly failure: string | undefined };
}

/** The form of one step. Input is kept until the server has stored it. */
export function useStep<T extends object>(initial: T, rules: StepRules<T>): StepInUse<T> {
  const { step, check, data, fields = {}, onDone } = rules;
  const container = useContainer();
  const form = useForm(initial, {
    of: step,
    ...(check && { check }),
    save: (typed) =>
      saveStep(container, step, data(typed)).catch((error) => {
        throw withFormNames(error, fields);
      }),
    done: onDone,
  });
  const skipping = useAction(() => saveStep(container, step), onDone, { showsError: true });
  return {
    step,
    form: {
      ...form,
      submit() {
        if (skipping.isRunning()) return;
        skipping.forget();
        form.submit();
      },
    },
    skip: {
      run: () => void (form.isSaving() || skipping.run()),
      busy: skipping.busy,
      failure: skipping.message,
    },
  };
}

/** Saves the step on the server, and updates this device at once. Without data, the step is skipped. */
async function saveStep(container: Container, step: OnboardingStep, data?: JsonObject): Promise<void> {
  const onboarding = container.read(onboardingRepositoryProvider);
  await onboarding.saveStep(step, data ?? {}, data === undefined);
  if (step === 'team') await onboarding.complete();
  container.refresh(onboardingProgressProvider);
  container.refresh(shopIdentityProvider);
  void container.read(syncEngineProvider).requestSync();
}
