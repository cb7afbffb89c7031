/*
 * Offers an undo button beside a movement that still has a standing delivery, asks for
 * confirmation with the unit cost, then writes the takeBackDelivery transaction through the sync
 * writer. Nothing is rendered if there is no such delivery or a right is missing.
 */
import { mdiUndo } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import type { PartMovement } from '../../data/history/part-movements.ts';
import { takeBackDelivery } from '../../data/stock/take-back-delivery.ts';
import { notAdjusted } from '../adjust/texts.ts';
import { takeBack as texts } from './texts.ts';

/**
 * All of these are needed together. The constant type keeps each entry a literal permission code
 * instead of a plain string.
 */
const rights = ['stock.adjust', 'parts.manage', 'parts.view_buy_price'] as const;

/** Takes back a delivery that was mistyped, with what it did to the cost of the part. Shows nothing beside other movements. */
export function TakeBackButton({ movement }: { movement: PartMovement }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { partId, standingDeliveryId: batchId, unitCost } = movement;
  const takeBack = useAction(
    async () => {
      // This callback is created before the check that hides the button, so it has to rule out
      // null by itself.
      if (batchId === null) return;
      const question = {
        title: t(texts.title),
        message: t(texts.consequence, { cost: format.money(unitCost) }),
        confirmLabel: t(texts.action),
        cancelLabel: t(texts.keep),
      };
      // A declined question ends the action here, before anything is written.
      if (!(await confirmDanger(container, question))) return;
      await container.read(syncWriterProvider).transaction(takeBackDelivery, { partId, batchId });
    },
    undefined,
    { failed: notAdjusted },
  );
  // Placed after the hooks, since React needs the same hooks to run on every render.
  if (batchId === null || !rights.every((right) => permissions.has(right))) return null;
  return (
    <IconButton
      label={t(texts.action)}
      icon={mdiUndo}
      size="m"
      loading={takeBack.busy}
      onPress={takeBack.run}
      testId={`part-movement-undo.${movement.id}`}
    />
  );
}
