/*
 * Lists what a member can do with a used device, as data that a menu can draw and run. Each action
 * names the rights it needs and what to run, and where it matters also which devices it fits or
 * why it is blocked. The four changes of status share one builder and all end in the same dialog.
 */
import {
  mdiArchiveOutline,
  mdiArrowULeftTop,
  mdiCartOutline,
  mdiGavel,
  mdiPackageVariant,
  mdiPencilOutline,
  mdiReceiptTextOutline,
} from '@mdi/js';
import { documentTypes } from '#core/codes/printing.ts';
import { text } from '#core/l10n/text.ts';
import type { RecordAction } from '#core/ui/actions/record-actions.ts';
import { sellAtCounter } from '#features/sales/index.ts';
import { isForSale } from '../data/stock/for-sale.ts';
import { isMoveOffered, type StatusMoveName, statusMoves } from '../data/stock/status-moves.ts';
import type { UsedDevice } from '../data/stock/used-device.ts';
import { editPrice, editPriceLabel } from './edit-price.tsx';
import { askToMove } from './moves/move-dialog.tsx';
import { moveTexts } from './moves/texts.ts';
import { printSlip } from './print-slip.tsx';

/** Why a slip waits: without the price and the seller it would prove nothing. */
const notSynced = text('pas encore synchronisé', 'not synced yet', 'لم تتم المزامنة بعد');

/**
 * Leaves out the icon, and the type says so, so each use below must add its own. The ones that
 * take a device out of sale for a loss or a seizure also add the danger intent.
 */
const move = (name: StatusMoveName) =>
  ({
    label: moveTexts[name].label,
    needs: ['used_devices.manage'],
    // Compares the current status with the one the move leads to, so a move is offered only from a
    // status that allows it.
    fits: ({ status }) => isMoveOffered(status, statusMoves[name].to),
    run: (container, device) => askToMove(container, device, name),
  }) satisfies Omit<RecordAction<UsedDevice>, 'icon'>;

/** What can be done with a used device. */
export const usedDeviceActions = {
  sell: {
    label: text('Vendre', 'Sell', 'بيع'),
    icon: mdiCartOutline,
    needs: ['sales.create'],
    fits: isForSale,
    run: sellAtCounter,
  },
  editPrice: {
    label: editPriceLabel,
    icon: mdiPencilOutline,
    needs: ['used_devices.manage'],
    fits: isForSale,
    run: editPrice,
  },
  returnToSeller: { ...move('returnToSeller'), icon: mdiArrowULeftTop },
  writeOff: { ...move('writeOff'), icon: mdiArchiveOutline, intent: 'danger' },
  seize: { ...move('seize'), icon: mdiGavel, intent: 'danger' },
  release: { ...move('release'), icon: mdiPackageVariant },
  slip: {
    label: documentTypes.labels.used_device_purchase_slip,
    icon: mdiReceiptTextOutline,
    intent: 'print',
    needs: ['used_devices.manage'],
    // Gives the reason for waiting, or `false` when the slip can be printed. A missing price
    // blocks it, though a price of 0 does not. A missing seller name blocks it only while the
    // seller's data was not purged; after a purge the name will not arrive, so there is nothing to
    // wait for.
    blocked: ({ purchasePrice, seller, sellerDataPurgedAt }) =>
      (purchasePrice === null || (!seller?.sellerName && sellerDataPurgedAt === null)) && notSynced,
    run: printSlip,
  },
} satisfies Record<string, RecordAction<UsedDevice>>;
