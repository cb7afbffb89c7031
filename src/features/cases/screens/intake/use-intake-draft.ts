/*
 * Fills the intake form once when the screen opens, and hands each later state of it to the draft
 * store. The opening reads the database and the drafts in the background, then replaces the state;
 * if that brought back a draft, a message offers to discard it. Discarding asks first, then
 * empties the form and clears the stored draft.
 */
import { type Dispatch, type SetStateAction, useEffect, useEffectEvent } from 'react';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { type Container, useContainer } from '#core/providers/index.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { draftRestored, useKeptDraft } from '#core/ui/form/use-kept-draft.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import { emptyIntake, type IntakeFormState, isBlankIntake } from '../../data/intake/intake-form-state.ts';
import { type IntakeBeginning, type OpenedIntake, openIntake } from '../../data/intake/open-intake.ts';
import { beginIntake, type IntakeState } from './intake-state.ts';
import * as texts from './texts.ts';

/** Opens the form with what was left in it, and keeps what is typed until the repair is saved. */
export function useIntakeDraft(
  { form, opened }: IntakeState,
  setState: Dispatch<SetStateAction<IntakeState>>,
  beginning: IntakeBeginning,
) {
  const t = useText();
  const container = useContainer();
  // A blank form is passed as undefined, so there is nothing in it to keep. The last argument
  // compares by identity: it turns true only when the form has been opened and an edit has put
  // another object in its place.
  const { drafts, isKept, clear } = useKeptDraft(
    intakeDraftStoreProvider,
    isBlankIntake(form) ? undefined : form,
    opened !== undefined && form !== opened,
  );

  // An effect event sees the current props and state without being a dependency, which lets the
  // effect below run on mount alone.
  const open = useEffectEvent(async () => {
    // Opening a second time would overwrite what has been typed since.
    if (opened) return;
    // A failed read counts as nothing found: the form then opens empty instead of never opening.
    const found = await openForm(container, drafts, beginning).catch(() => undefined);
    setState(beginIntake(found?.form ?? emptyIntake()));
    if (!found?.isRestored) return;
    const action = { label: t(texts.discardDraft), onPress: discard };
    showSnack(container, t(draftRestored), { action });
  });
  useEffect(() => void open(), []);

  async function discard(): Promise<void> {
    const isSure = await confirmDanger(container, {
      title: t(texts.discardQuestion),
      message: t(texts.allWillBeLost),
      confirmLabel: t(texts.discardDraft),
    });
    if (!isSure) return;
    // The form is emptied before the wait, so the screen doesn't depend on how long the store
    // takes.
    setState(beginIntake(emptyIntake()));
    await clear();
  }

  return { isKept, clear, discard };
}

async function openForm(
  container: Container,
  drafts: DraftStore<IntakeFormState> | undefined,
  beginning: IntakeBeginning,
): Promise<OpenedIntake | undefined> {
  const tenantId = container.read(syncSessionProvider)?.tenantId;
  // Drafts are looked up for one tenant, so without a session or a store there is nothing to ask,
  // and the caller begins with an empty form.
  if (!tenantId || !drafts) return undefined;
  return openIntake({ read: container.read(appDatabaseProvider), tenantId, drafts }, beginning);
}
