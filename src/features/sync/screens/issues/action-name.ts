import { readObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import type { Text } from '#core/l10n/text.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { changeNames } from '../../texts.ts';
import { stepNames } from './texts.ts';

/** What somebody did, as they would say it: a step of a repair by its own name, everything else by what became of the record. */
export function actionName({ op, meta }: Pick<OutboxOperation, 'op' | 'meta'>): Text {
  const { action, ...told } = readObject(meta);
  const step = [textOf(action) ?? '', ...Object.keys(told)].find((name) => name in stepNames);
  const names: Readonly<Record<string, Text | undefined>> = { ...changeNames, ...stepNames };
  return names[step ?? op] ?? changeNames.update;
}
