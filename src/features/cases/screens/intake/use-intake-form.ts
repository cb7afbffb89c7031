/*
 * Connects the intake draft to the general draft form: what counts as blank, what is checked, how
 * it is saved and where a refusal is shown. A save writes the repair, waits until its page can be
 * read, then hands the result to the closing steps, which warn about lost photos, start the print
 * and change the page. Errors from the save are first matched to a field.
 */
import { isMissing } from '#core/db/row-missing.ts';
import { customers } from '#core/db/tables/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { storedPhone } from '#core/phone/phone.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { clockProvider } from '#core/time/clock.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { type Draft, useDraftForm } from '#core/ui/form/use-draft-form.ts';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { CashRegisterClosed } from '#features/cash-register/data/index.ts';
import { customerDetailProvider, PhoneAlreadyUsed } from '#features/customers/data/index.ts';
import { printAfter } from '#features/printing/index.ts';
import { withDefaultCategory } from '../../data/intake/device-families.ts';
import { type IntakeFormState, isBlankIntake } from '../../data/intake/intake-form-state.ts';
import { receivedCaseProvider } from '../../data/intake/received-case.ts';
import { saveRepair } from '../../data/intake/save-repair.ts';
import { receivedCasePath } from '../../paths.ts';
import { checkIntake, consentRequiredSetting } from './check-intake.ts';
import * as texts from './texts.ts';

/** The form for a new repair. After saving, it opens the page with the new reference. */
export function useIntakeForm(draft: Draft<IntakeFormState>): FormOf<IntakeFormState> {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const consentRequired = useWatch(consentRequiredSetting);
  // On a new device, the shop's categories may arrive after the form has opened.
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  // Worked out anew at each render, from an empty list until the categories are there, so a late
  // arrival still fills in the default.
  const opened = { ...draft, form: withDefaultCategory(draft.form, categories) };
  return useDraftForm(opened, {
    isBlank: isBlankIntake,
    // A type without a value means that the code has to be asked for again. One such device is
    // enough for the message.
    lacks: ({ devices }) =>
      devices.some(({ secretType, secretValue }) => secretType && !secretValue)
        ? texts.restoredWithoutCode
        : undefined,
    // Either source is enough. The flag in the form keeps counting if the customer leaves the
    // blacklist meanwhile, and the live lookup catches one who was added to it. The time is read
    // at the check, not when the form opened.
    check: (form) =>
      checkIntake(
        { ...form, blacklisted: form.blacklisted || isBlacklisted(container, form) },
        { now: container.read(clockProvider)(), consentRequired },
      ),
    async save(form) {
      const saved = await saveRepair(container, form);
      // The next page then takes the place of this one at once, which would otherwise be drawn anew before.
      await untilRead(container, [receivedCaseProvider(saved.caseId)]);
      return saved;
    },
    refused: refusedFields,
    failed: texts.saveFailed,
    // The print isn't awaited, so a slow printer can't hold up the page. Replacing the page
    // instead of adding one keeps the finished form out of the way back.
    done({ caseId, lostPhotos }) {
      if (lostPhotos) showSnack(container, t(texts.photosFailed));
      void printAfter(container, 'intake', caseId);
      navigator.replace(receivedCasePath(caseId));
    },
  });
}

/** A colleague may have blacklisted the customer after they were chosen. */
function isBlacklisted(container: Container, { customerId }: IntakeFormState): boolean {
  // Without a chosen customer there is no profile to look up. A profile that hasn't loaded counts
  // as not blacklisted here, which leaves the flag in the form to decide.
  return (
    customerId !== null && container.read(customerDetailProvider(customerId)).data?.isBlacklisted === true
  );
}

/**
 * Turns a refusal into problems at the fields that caused it, or undefined for an error that
 * belongs to none.
 */
function refusedFields(error: unknown, values: IntakeFormState): Problems<IntakeFormState> | undefined {
  if (error instanceof PhoneAlreadyUsed) {
    // The error carries the number in its stored form, so the typed text is converted before
    // comparing. Otherwise a number typed with other spacing would match neither field.
    const ifTaken = (typed: string) => (storedPhone(typed) === error.phone ? error : undefined);
    return { phone: ifTaken(values.phone), secondPhone: ifTaken(values.secondPhone) };
  }
  if (error instanceof CashRegisterClosed) {
    return { depositMethod: values.deposit ? texts.depositUnavailable : undefined };
  }
  // The chosen customer's row no longer exists, so the choice itself is marked.
  return isMissing(error, customers) ? { customerId: error } : undefined;
}
