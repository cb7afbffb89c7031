import { useMemo, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { CashRegisterClosed } from '#features/cash-register/index.ts';
import { CustomerMissing, PhoneAlreadyUsed } from '#features/customers/index.ts';
import { printAfter } from '#features/printing/index.ts';
import { withDefaultCategory } from '../../data/intake/device-families.ts';
import { isBlankIntake } from '../../data/intake/intake-form-state.ts';
import type { IntakeBeginning } from '../../data/intake/open-intake.ts';
import { receivedCasePath } from '../../paths.ts';
import {
  beginIntake,
  consentRequiredSetting,
  type IntakeEdits,
  type IntakeState,
  intakeEdits,
} from './intake-state.ts';
import { saveRepair } from './save-repair.ts';
import * as texts from './texts.ts';
import { useIntakeDraft } from './use-intake-draft.ts';

/** The form for a new repair, with all that its parts show and do. */
export interface Intake extends IntakeState, Omit<IntakeEdits, 'check' | 'refuse'> {
  readonly consentRequired: boolean;
  readonly isBlank: boolean;
  /** What is typed was kept on this device. */
  readonly isDraftKept: boolean;
  /** Asks, and empties the form. */
  readonly discard: () => unknown;
  readonly isSaving: boolean;
  /** What the last save failed with, beside the fields. */
  readonly failure: unknown;
  /** Saves the repair and goes on to its number, or shows what is missing. */
  readonly save: () => void;
}

export function useIntake(beginning: IntakeBeginning): Intake {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const consentRequired = useWatch(consentRequiredSetting);
  const categories = useWatch(deviceCategoriesProvider).data;
  const [state, setState] = useState(() => beginIntake());
  const [{ check, refuse, ...edits }] = useState(() => intakeEdits(container, setState));
  const draft = useIntakeDraft(state, setState, beginning);
  // Also for a shop whose categories only arrive while the form is open.
  const form = useMemo(() => withDefaultCategory(state.form, categories ?? []), [state.form, categories]);

  const saving = useAction(
    async () => {
      try {
        const saved = await saveRepair(container, form, state.photos);
        // One that stays is known by its repair, and dropped when the form opens again.
        await draft.clear().catch(() => {});
        return saved;
      } catch (error) {
        if (error instanceof CustomerMissing) edits.showStep(0);
        if (!refuseField(error)) throw error;
        return undefined;
      }
    },
    (saved) => {
      if (!saved) return;
      if (saved.lostPhotos) showSnack(container, t(texts.photosFailed));
      void printAfter(container, 'intake', saved.caseId);
      navigator.replace(receivedCasePath(saved.caseId));
    },
    { showsError: true },
  );

  /** Shows at its field what a save failed for; false for what is about none. */
  function refuseField(error: unknown): boolean {
    if (error instanceof PhoneAlreadyUsed) {
      const isMain = error.phone === storedPhone(form.phone);
      refuse(new Set([isMain ? 'customer.phone' : 'customer.second_phone']), error);
    } else if (error instanceof CashRegisterClosed) {
      refuse(new Set(['deposit_unavailable']));
    } else {
      return false;
    }
    return true;
  }

  function save(): void {
    if (saving.busy) return;
    const errors = check(form);
    saving.forget();
    if (errors.size > 0) refuse(errors);
    else void saving.run();
  }

  return {
    ...state,
    ...edits,
    form,
    consentRequired,
    isBlank: isBlankIntake(form),
    isDraftKept: draft.isKept,
    discard: draft.discard,
    isSaving: saving.busy,
    failure: saving.error,
    save,
  };
}
