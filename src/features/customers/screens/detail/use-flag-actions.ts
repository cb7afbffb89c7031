/*
 * Builds ready-made page actions for a customer's blacklist, VIP and late payer marks. The
 * blacklist entries open a dialog, while the other two write the opposite of the current flag
 * directly. Labels and targets are both taken from the profile passed in, so they change when the
 * hook runs with a newer one.
 */
import { mdiAccountCancelOutline, mdiClockAlertOutline, mdiStarOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { useAction } from '#core/ui/actions/use-action.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { type CustomerFlags, setFlags } from '../../data/customer-flags.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import { changeBlacklist } from '../blacklist/blacklist-dialog.tsx';
import { addTitle, editTitle, removeTitle } from '../blacklist/texts.ts';
import * as texts from './texts.ts';

/** The marks that the staff can give a customer, or take back. */
export function useFlagActions(customer: CustomerProfile): PageAction[] {
  const t = useText();
  const container = useContainer();
  const { isVip, paysLate, isBlacklisted } = customer;
  // The writer and the clock are read inside the callback, so the time passed on is that of the
  // press and not of the last render. A failure is reported with the text shared by both flags.
  const { run: mark } = useAction(
    (flags: CustomerFlags) =>
      setFlags(container.read(syncWriterProvider), customer.id, flags, container.read(clockProvider)()),
    undefined,
    { failed: texts.flagsFailed },
  );
  // A blacklisted customer gets two entries, edit and remove. Any other gets the single entry for
  // adding, the only one marked as dangerous.
  const blacklist: PageAction[] = isBlacklisted
    ? [
        {
          label: t(editTitle),
          icon: mdiAccountCancelOutline,
          onPress: () => changeBlacklist(container, customer, 'edit'),
          testId: 'customer-flag-blacklist-edit',
        },
        {
          label: t(removeTitle),
          icon: mdiAccountCancelOutline,
          onPress: () => changeBlacklist(container, customer, 'remove'),
          testId: 'customer-flag-unblacklist',
        },
      ]
    : [
        {
          label: t(addTitle),
          icon: mdiAccountCancelOutline,
          intent: 'danger',
          onPress: () => changeBlacklist(container, customer, 'add'),
          testId: 'customer-flag-blacklist',
        },
      ];
  // The blacklist entries come first, so the list holds four actions for a blacklisted customer
  // and three otherwise.
  return [
    ...blacklist,
    {
      label: t(isVip ? texts.removeVip : texts.markVip),
      icon: mdiStarOutline,
      // Sends only this flag: with `isVip` false the write is `{ isVip: true }`, and `paysLate` is
      // not part of it.
      onPress: () => mark({ isVip: !isVip }),
      testId: 'customer-flag-vip',
    },
    {
      label: t(paysLate ? texts.removeLate : texts.markLate),
      icon: mdiClockAlertOutline,
      onPress: () => mark({ paysLate: !paysLate }),
      testId: 'customer-flag-late',
    },
  ];
}
