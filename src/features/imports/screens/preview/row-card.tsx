/*
 * Shows one checked row as a card: its line in the file, its values joined in the order of the
 * given fields, and its result.
 */
import type { ImportType } from '#core/codes/imports.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import type { ImportRow } from '../../data/import-job.ts';
import * as texts from '../../texts.ts';
import { RowState } from './row-state.tsx';

interface RowCardProps {
  row: ImportRow;
  type: ImportType;
  fields: readonly string[];
}

export function RowCard({ row, type, fields }: RowCardProps) {
  const t = useText();
  // The result has two places: a row without errors gets a short word at the end of the card,
  // while errors need more room and go below the values.
  const isFine = Object.keys(row.errors).length === 0;
  return (
    <ListCard
      title={`${t(texts.line)} ${row.row}`}
      details={
        <>
          <FactLine>{joinFacts(fields.map((field) => row.values[field]))}</FactLine>
          {!isFine && <RowState row={row} type={type} />}
        </>
      }
      end={isFine && t(texts.ok)}
    />
  );
}
