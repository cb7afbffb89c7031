import { readObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import type { Text } from '#core/l10n/text.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { changeNames } from '../../texts.ts';
import { quoteStepNames, stepNames } from './texts.ts';

/**
 * What somebody did, as they would say it: a step of a repair or a quote by its own name, everything else by what became of
 * the record.
 */
export function actionName({ entity, op, meta }: Pick<OutboxOperation, 'entity' | 'op' | 'meta'>): Text {
  const steps: Readonly<Record<string, Text>> = entity === quotes.name ? quoteStepNames : stepNames;
  const { action, ...told } = readObject(meta);
  const step = [textOf(action) ?? '', ...Object.keys(told)].find((name) => name in steps);
  const names: Readonly<Record<string, Text | undefined>> = { ...changeNames, ...steps };
  return names[step ?? op] ?? changeNames.update;
}
