import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { draftRestored } from '#core/ui/form/draft-texts.ts';
import { tellOfDraftIn } from '#core/ui/form/tell-of-draft-in.ts';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { useKeptDraft } from '#core/ui/form/use-kept-draft.ts';
import type { TypedDelivery } from './delivery.ts';
import { deliveryDraftStoreProvider, draftOf, openDelivery } from './delivery-draft.ts';

/**
 * Keeps what is typed of a delivery, so that it survives a reload and the lock, until `clear` is called. `restore` is
 * called with a kept delivery.
 */
export function useDeliveryDraft(
  { values, dirty }: FormOf<TypedDelivery>,
  restore: (left: TypedDelivery) => void,
) {
  const t = useText();
  const container = useContainer();
  const [opened, setOpened] = useState<TypedDelivery>();
  const draft = useMemo(() => (dirty ? draftOf(values) : undefined), [dirty, values]);
  const isChanged = opened !== undefined && values !== opened;
  // Read once: while the app is being locked, the provider no longer belongs to the member who opened the form.
  const [drafts] = useState(() => container.read(deliveryDraftStoreProvider));
  const { clear } = useKeptDraft(drafts, draft, isChanged);

  const open = useEffectEvent(async () => {
    const viewer = container.read(viewerProvider);
    if (!drafts || !viewer) return;
    const left = await openDelivery(container.read(appDatabaseProvider), viewer, drafts);
    setOpened(values);
    if (!left) return tellOfDraftIn(container, await drafts.elsewhere?.());
    restore(left);
    showSnack(container, t(draftRestored));
  });
  useEffect(() => void open(), []);

  return clear;
}
