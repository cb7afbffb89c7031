import { refusedFields } from '#core/api/refused-fields.ts';
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { confirmDanger } from '#core/ui/modal/confirm.tsx';
import { partApiProvider, type StockConsent } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import * as texts from './texts.ts';
import { type Editing, partOf, type TypedPart } from './typed-part.ts';

/** Saves a part with its photo. Resolves to false if the member did not agree to lose its stock. */
export async function savePart(
  container: Container,
  typed: TypedPart,
  editing: Editing,
  attemptId: string,
): Promise<boolean> {
  const { stored, seesCosts } = editing;
  const api = container.read(partApiProvider);
  const part = partOf(typed, editing);
  if (stored) {
    const change = (consent: StockConsent) => api.change(part, stored, { seesCosts, ...consent });
    const stops = stored.trackStock && !part.trackStock;
    if (!(await changeWithConsent(container, change, stops ? stored : undefined))) return false;
  } else {
    const initialQty = numberIn(typed.initialQty) ?? 0;
    const branchId = container.read(shopContextProvider)?.branchId;
    await api.create(part, { id: attemptId, seesCosts, initialQty, branchId });
  }
  const isPhotoSent = await savePhoto(container, stored?.id ?? attemptId, typed.photo);
  const t = container.read(screenTextProvider);
  const [message, testId] = isPhotoSent
    ? ([texts.partSaved, 'part-form-saved'] as const)
    : ([texts.photoNotSent, 'part-form-photo-error'] as const);
  showSnack(container, t(message), { testId });
  return true;
}

/**
 * If the stock of a part will no longer be counted, the member has to agree that its remaining pieces are forgotten.
 * The server may ask, too.
 */
async function changeWithConsent(
  container: Container,
  change: (consent: StockConsent) => Promise<void>,
  noLongerTracked: PartSummary | undefined,
): Promise<boolean> {
  const language = container.read(languageProvider);
  const t = container.read(screenTextProvider);
  const agrees = (message: string) =>
    confirmDanger(container, { title: t(texts.stopTracking), message, confirmLabel: t(texts.resetStock) });

  const hasStock = noLongerTracked !== undefined && noLongerTracked.qtyCache !== 0;
  if (hasStock) {
    if (!container.read(isOnlineProvider)) {
      showSnack(container, t(texts.stopTrackingOffline), { testId: 'part-form-stop-tracking-offline' });
      return false;
    }
    const quantity = formatQuantity(noLongerTracked.qtyCache, language);
    if (!(await agrees(t(texts.stockWillBeReset, { quantity })))) return false;
    const forget = (seen: { stock: number }) => change({ confirm: true, seen });
    return (await decidedOn(container, { stock: noLongerTracked.qtyCache }, forget)) !== false;
  }
  try {
    await change({ confirm: false });
  } catch (error) {
    const question = noLongerTracked && refusedFields(error)?.get('confirm');
    if (question === undefined) throw error;
    if (!(await agrees(question))) return false;
    await change({ confirm: true });
  }
  return true;
}

/** Sends the photo after the part. If that fails, the part is saved all the same. */
async function savePhoto(container: Container, id: string, photo: TypedPart['photo']): Promise<boolean> {
  const api = container.read(partApiProvider);
  try {
    if (photo === 'removed') await api.removePhoto(id);
    else if (photo) await api.setPhoto(id, photo);
    return true;
  } catch (error) {
    noteFailure(container, error);
    return false;
  }
}
