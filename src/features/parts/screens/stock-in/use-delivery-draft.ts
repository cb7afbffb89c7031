import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useContainer } from '#core/providers/react.tsx';
import { viewerProvider } from '#core/shop/viewer.ts';
import { tellOfDraftIn } from '#core/ui/form/tell-of-draft-in.ts';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { useKeptDraft } from '#core/ui/form/use-kept-draft.ts';
import { useTellOfDraft } from '#core/ui/form/use-tell-of-draft.ts';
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
  const container = useContainer();
  const [opened, setOpened] = useState<TypedDelivery>();
  const [isRestored, setRestored] = useState(false);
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
    setRestored(true);
  });
  useEffect(() => void open(), []);
  useTellOfDraft({ restored: isRestored });

  return clear;
}
