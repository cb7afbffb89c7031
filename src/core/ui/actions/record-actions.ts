import { useState } from 'react';
import { mayAll, type Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { showFailure } from '../feedback/show-failure.ts';
import type { PageAction } from '../page/page-action.ts';
import type { Intent } from './intent-button.tsx';

/** Something that can be done with a record, wherever it is offered. */
export interface RecordAction<R> {
  readonly label: Text | ((record: R) => Text);
  readonly icon: string;
  readonly intent?: Intent;
  /** The member needs all of these permissions. */
  readonly needs?: readonly Permission[];
  /** Whether the action is offered for this record. `may` holds the member's permissions. */
  readonly fits?: (record: R, may: ReadonlySet<Permission>) => boolean;
  /**
   * Whether the action is shown, but cannot be used with this record. Return the reason, or `true` if the page already gives
   * it.
   */
  readonly blocked?: (record: R) => Text | boolean | undefined;
  /** For actions that need the server: the text shown while it cannot be reached. */
  readonly offline?: Text;
  /** The message for failures without words of their own. */
  readonly failed?: Text;
  readonly run: (container: Container, record: R) => unknown;
}

/** How an action is offered in a certain place. */
interface Offer extends Pick<PageAction, 'pinned' | 'shortcut'> {
  readonly testId: string;
  /** Another label for this place. */
  readonly label?: Text;
  /** Called with the action's result. */
  readonly done?: (result: unknown) => unknown;
}

/**
 * Offers the actions of a record in every place that shows it. The actions are declared once. A page or a menu picks from
 * them, in its own order. Actions that the member may not use are left out.
 *
 *     export const customerActions = {
 *       merge: { label: merge, icon: mdiMerge, needs: ['customers.merge'], offline: needsInternet, run: mergeCustomer },
 *     } satisfies Record<string, RecordAction<KnownCustomer>>;
 *
 *     const offer = useRecordActions(customerActions);
 *     <DetailLayout overflow={offer(customer, { merge: 'customer-merge-open' })} />
 *     showMenu(container, { title: customer.name, actions: offer(customer, { merge: 'customer-context-merge' }), at });
 */
export function useRecordActions<R, Name extends string>(actions: Readonly<Record<Name, RecordAction<R>>>) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const isOnline = useWatch(isOnlineProvider);
  const [running] = useState(() => new Map<Name, R>());

  return (record: R, offers: { readonly [name in Name]?: string | Offer | false }): PageAction[] => {
    const named = Object.entries(offers) as [Name, string | Offer | false | undefined][];
    return named.flatMap(([name, offered]) => {
      const { label, icon, intent, needs = [], fits, blocked, offline, failed, run } = actions[name];
      const isOffered = mayAll(permissions, needs) && (fits?.(record, permissions) ?? true);
      if (!offered || !isOffered) return [];
      const { done, label: own, ...place } = typeof offered === 'string' ? { testId: offered } : offered;
      const onPress = async () => {
        // Until the record shows what was done, a second press means the same.
        if (running.get(name) === record) return;
        running.set(name, record);
        try {
          const result = await run(container, record);
          await done?.(result);
        } catch (error) {
          showFailure(container, error, failed);
        } finally {
          running.delete(name);
        }
      };
      const words = t(own ?? (typeof label === 'function' ? label(record) : label));
      const why = blocked?.(record);
      return {
        label: typeof why === 'object' ? `${words} · ${t(why)}` : words,
        icon,
        ...(intent && { intent }),
        ...(offline && !isOnline ? { tooltip: t(offline) } : !why && { onPress }),
        ...place,
      };
    });
  };
}
