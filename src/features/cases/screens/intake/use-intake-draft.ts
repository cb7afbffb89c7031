import { type Dispatch, type SetStateAction, useEffect, useEffectEvent, useState } from 'react';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { type Container, useContainer } from '#core/providers/index.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { useDelay } from '#core/ui/timers/use-delay.ts';
import { type IntakeDraftStore, intakeDraftStoreProvider } from '../../data/intake/intake-draft.ts';
import { emptyIntake, isBlankIntake } from '../../data/intake/intake-form-state.ts';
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
  // The draft belongs to whoever opened the form, also while the app is being locked.
  const [drafts] = useState(() => container.read(intakeDraftStoreProvider));
  const [isKept, setKept] = useState(false);

  const keep = useDelay(
    async () => {
      try {
        await (isBlankIntake(form) ? drafts?.remove() : drafts?.save(form));
        setKept(true);
      } catch (error) {
        setKept(false);
        noteFailure(container, error);
      }
    },
    400,
    { finishOnLeave: true },
  );
  useEffect(() => {
    if (opened && form !== opened) keep.start();
  }, [form, opened, keep]);

  const open = useEffectEvent(async () => {
    if (opened) return;
    const found = await openForm(container, drafts, beginning).catch(() => undefined);
    setState(beginIntake(found?.form ?? emptyIntake()));
    if (!found?.isRestored) return;
    const action = { label: t(texts.discardDraft), onPress: discard };
    showSnack(container, t(texts.draftRestored), { action });
  });
  useEffect(() => void open(), []);

  async function clear(): Promise<void> {
    keep.cancel();
    await drafts?.remove();
  }

  async function discard(): Promise<void> {
    const isSure = await confirmDanger(container, {
      title: t(texts.discardQuestion),
      message: t(texts.allWillBeLost),
      confirmLabel: t(texts.discardDraft),
    });
    if (!isSure) return;
    setState(beginIntake(emptyIntake()));
    setKept(false);
    await clear();
  }

  return { isKept: isKept && !isBlankIntake(form), clear, discard };
}

async function openForm(
  container: Container,
  drafts: IntakeDraftStore | undefined,
  beginning: IntakeBeginning,
): Promise<OpenedIntake | undefined> {
  const tenantId = container.read(syncSessionProvider)?.tenantId;
  if (!tenantId || !drafts) return undefined;
  return openIntake({ read: container.read(appDatabaseProvider), tenantId, drafts }, beginning);
}
