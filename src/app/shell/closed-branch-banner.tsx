/*
 * Reads the notice in `closedBranchProvider` and picks one of two banners, depending on whether
 * the notice names a next branch. Dismissing clears the provider, which makes the banner
 * disappear.
 */
import { mdiStoreOffOutline } from '@mdi/js';
import { currentSessionProvider } from '#core/auth/session.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { closedBranchProvider } from '#core/shop/closed-branch.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';

/**
 * Each translation must keep both `{name}` and `{next}`, which are filled in below.
 */
const movedOn = text(
  'La succursale {name} est fermée. Vous travaillez maintenant dans la succursale {next}.',
  'The branch {name} was closed. You now work in {next}.',
  'أُغلق الفرع {name}. أنت تعمل الآن في {next}.',
);
const noneLeft = text(
  'La succursale {name} est fermée et aucune autre ne vous est ouverte. Voyez avec votre responsable.',
  'The branch {name} was closed and no other one is open to you. Ask your manager.',
  'أُغلق الفرع {name} ولا يوجد فرع آخر مفتوح لك. راجع المسؤول.',
);

/** Tells members whose branch was closed where they work now. */
export function ClosedBranchBanner() {
  const t = useText();
  const container = useContainer();
  const userId = useWatch(currentSessionProvider)?.user.id;
  const closed = useWatch(closedBranchProvider);
  // The notice carries the id of its member, so on a shared device it stays hidden from somebody
  // else who signs in.
  if (!closed || closed.userId !== userId) return null;
  const name = isolate(closed.name);
  // Without a next branch the banner is a warning and gets no `onDismiss`, so it stays for as long
  // as the notice does. With one, it is mere news that can be put away.
  return closed.next === undefined ? (
    <Banner
      tone="warning"
      icon={mdiStoreOffOutline}
      message={t(noneLeft, { name })}
      testId="tenancy.closed"
    />
  ) : (
    <Banner
      icon={mdiStoreOffOutline}
      message={t(movedOn, { name, next: isolate(closed.next) })}
      onDismiss={() => container.set(closedBranchProvider, undefined)}
      testId="tenancy.closed"
    />
  );
}
