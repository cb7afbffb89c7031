/*
 * Writes a checked part form to the part API, then its photo, and tells the member the outcome in
 * a snack. The part goes first, because the photo is sent to its id. A failure to save the part
 * rejects the promise, while a failed photo only changes the message. Turning stock tracking off
 * takes a detour through stopTracking, which can end the save before anything is sent.
 */
import { languageProvider, screenTextProvider } from '#core/l10n/screen-language.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { formatQuantity } from '#core/money/quantity.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { shopContextProvider } from '#core/shop/shop-context.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { partApiProvider, type StockConsent } from '../../data/catalogue/part-api.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { withStockConsent } from '../stock-consent.ts';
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
    // Kept as a function because withStockConsent receives it and supplies the consent itself. An
    // ordinary change passes confirm as false.
    const change = (consent: StockConsent) => api.change(part, stored, { seesCosts, ...consent });
    const stops = stored.trackStock && !part.trackStock;
    if (!stops) await change({ confirm: false });
    else if (!(await stopTracking(container, stored, change))) return false;
  } else {
    // An empty initial quantity is sent as 0. It is read from the typed form because partOf leaves
    // it out of the part.
    const initialQty = numberIn(typed.initialQty) ?? 0;
    const branchId = container.read(shopContextProvider)?.branchId;
    await api.create(part, { id: attemptId, seesCosts, initialQty, branchId });
  }
  // A new part is created under attemptId, so its photo goes to that same id.
  const isPhotoSent = await savePhoto(container, stored?.id ?? attemptId, typed.photo);
  const t = container.read(screenTextProvider);
  const [message, testId] = isPhotoSent
    ? ([texts.partSaved, 'part-form-saved'] as const)
    : ([texts.photoNotSent, 'part-form-photo-error'] as const);
  showSnack(container, t(message), { testId });
  return true;
}

/** Saves that the stock of a part is no longer counted. The member has to agree that its remaining pieces are forgotten. */
async function stopTracking(
  container: Container,
  { qtyCache: stock }: PartSummary,
  change: (consent: StockConsent) => Promise<void>,
): Promise<boolean> {
  const t = container.read(screenTextProvider);
  // Any stock other than 0, a negative one included, needs a connection. At 0 the change goes on
  // offline too.
  if (stock !== 0 && !container.read(isOnlineProvider)) {
    showSnack(container, t(texts.stopTrackingOffline), { testId: 'part-form-stop-tracking-offline' });
    return false;
  }
  const quantity = formatQuantity(stock, container.read(languageProvider));
  const question = {
    stock,
    title: t(texts.stopTracking),
    message: t(texts.stockWillBeReset, { quantity }),
    confirmLabel: t(texts.resetStock),
  };
  return withStockConsent(container, question, change);
}

/** Sends the photo after the part. If that fails, the part is saved all the same. */
async function savePhoto(container: Container, id: string, photo: TypedPart['photo']): Promise<boolean> {
  const api = container.read(partApiProvider);
  try {
    if (photo === 'removed') await api.removePhoto(id);
    else if (photo) await api.setPhoto(id, photo);
    // Also reached when photo is undefined: nothing had to be sent, which counts as success.
    return true;
  } catch (error) {
    // The error is noted and not thrown again, otherwise the form would report a part as not saved
    // that already is.
    noteFailure(container, error);
    return false;
  }
}
