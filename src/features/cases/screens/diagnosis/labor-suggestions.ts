import { numberIn } from '#core/money/typed-number.ts';
import type { LaborPriceLine } from '../../data/labor-prices.ts';
import type { DeviceDiagnosis } from './device-diagnosis.ts';

interface Device {
  readonly deviceCategoryId: string | null;
  readonly brand: string | null;
  readonly model: string | null;
}

/** The lines of the shop's price list that fit a device, the closest match first. */
export function suggestLaborPrices(device: Device, lines: readonly LaborPriceLine[]): LaborPriceLine[] {
  const ranked = lines.flatMap((line) => {
    const match = matchOf(device, line);
    return match === undefined ? [] : [{ line, match }];
  });
  ranked.sort(
    (a, b) =>
      a.match - b.match ||
      Number(a.line.deviceCategoryId === null) - Number(b.line.deviceCategoryId === null) ||
      a.line.repairLabel.localeCompare(b.line.repairLabel) ||
      a.line.id.localeCompare(b.line.id),
  );
  return ranked.map(({ line }) => line);
}

type Filled = Pick<DeviceDiagnosis, 'laborPrice' | 'proposedPrice' | 'proposedRepair'>;

/**
 * Fills in a line of the price list. What the technician has typed stays, what another line has filled in does not: they had
 * tapped the wrong one.
 */
export function withLaborPrice(
  { laborPrice, proposedPrice, proposedRepair }: Filled,
  { price, repairLabel }: LaborPriceLine,
  lines: readonly LaborPriceLine[],
): Filled {
  // The price and the words are told apart, as technicians often write one of them themselves.
  const isPriceOfLine = proposedPrice === laborPrice && lines.some((line) => line.price === laborPrice);
  const isNameOfLine = lines.some((line) => line.repairLabel === proposedRepair);
  return {
    laborPrice: price,
    proposedPrice: isPriceOfLine ? price : (numberIn(proposedPrice) ?? price),
    proposedRepair: isNameOfLine || !proposedRepair.trim() ? repairLabel : proposedRepair,
  };
}

/**
 * How well a line fits a device, from 0 for the same model to 3 for any device of its kind. Undefined if it is for
 * another one.
 */
function matchOf(device: Device, line: LaborPriceLine): number | undefined {
  const { deviceCategoryId } = device;
  if (deviceCategoryId && line.deviceCategoryId && line.deviceCategoryId !== deviceCategoryId)
    return undefined;
  const brand = plain(line.brand);
  const model = plain(line.model);
  if (!brand) return model ? undefined : 3;
  if (brand !== plain(device.brand)) return undefined;
  if (!model) return 2;
  const own = plain(device.model);
  if (model === own) return 0;
  return own.includes(model) ? 1 : undefined;
}

function plain(text: string | null): string {
  return (text ?? '').trim().replace(/\s+/g, ' ').toLowerCase();
}
