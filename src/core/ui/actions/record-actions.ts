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
  /** What a member needs for it: all of these. */
  readonly needs?: readonly Permission[];
  /** Whether this record is one to do it with, for who may do so much. */
  readonly fits?: (record: R, may: ReadonlySet<Permission>) => boolean;
  /**
   * Whether it cannot be done with this record, though people would look for it. It is shown with the reason, unless the
   * page says that itself.
   */
  readonly blocked?: (record: R) => Text | boolean | undefined;
  /** For what only the server can do: what is said while it cannot be reached. */
  readonly offline?: Text;
  /** Said of a failure that has no words of its own. */
  readonly failed?: Text;
  readonly run: (container: Container, record: R) => unknown;
}

/** How an action is offered in one place. */
interface Offer extends Pick<PageAction, 'pinned' | 'shortcut'> {
  readonly testId: string;
  /** What it is called there, where that differs. */
  readonly label?: Text;
  /** What the place does with the result. */
  readonly done?: (result: unknown) => unknown;
}

/**
 * Offers what can be done with a record, declared once, in each place that shows it: a page and a row's menu pick from the
 * same actions, in the order in which they name them. What the member may not do is left out.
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

  return (record: R, offers: { readonly [name in Name]?: string | Offer | false }): PageAction[] => {
    const named = Object.entries(offers) as [Name, string | Offer | false | undefined][];
    return named.flatMap(([name, offered]) => {
      const { label, icon, intent, needs = [], fits, blocked, offline, failed, run } = actions[name];
      const isOffered = mayAll(permissions, needs) && (fits?.(record, permissions) ?? true);
      if (!offered || !isOffered) return [];
      const { done, label: own, ...place } = typeof offered === 'string' ? { testId: offered } : offered;
      const onPress = async () => {
        try {
          const result = await run(container, record);
          await done?.(result);
        } catch (error) {
          showFailure(container, error, failed);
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
