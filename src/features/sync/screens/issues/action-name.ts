import { readObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import type { Text } from '#core/l10n/text.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { changeNames } from '../../texts.ts';
import { quoteStepNames, stepNames } from './texts.ts';

/**
 * Describes an action in the user's words. Steps of repairs and quotes have their own names, and all others say what
 * happened to the record.
 */
export function actionName({ entity, op, meta }: Pick<OutboxOperation, 'entity' | 'op' | 'meta'>): Text {
  const steps: Readonly<Record<string, Text>> = entity === quotes.name ? quoteStepNames : stepNames;
  const { action, ...told } = readObject(meta);
  const step = [textOf(action) ?? '', ...Object.keys(told)].find((name) => name in steps);
  const names: Readonly<Record<string, Text | undefined>> = { ...changeNames, ...steps };
  return names[step ?? op] ?? changeNames.update;
}
