import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { workplaceNameProvider } from '#core/shop/branch-names.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { ClosedRegister } from './closed-register.tsx';

const drawerOf = text(
  'Caisse de la succursale {name}',
  'Cash register of the branch {name}',
  'صندوق الفرع {name}',
);

/**
 * For dialogs that move cash for a record of any branch: names the branch whose drawer is used, if there are several, and warns
 * if it is closed. Cash always goes through the drawer of the member who takes it or hands it out.
 *
 *     {method === 'cash' && <CashDrawer />}
 */
export function CashDrawer() {
  const t = useText();
  const name = useWatch(workplaceNameProvider).data;
  return (
    <>
      {name && <Note testId="cash-drawer-branch">{t(drawerOf, { name: inOwnDirection(name) })}</Note>}
      <ClosedRegister />
    </>
  );
}

CashDrawer.reads = () => [workplaceNameProvider, ...ClosedRegister.reads()];
