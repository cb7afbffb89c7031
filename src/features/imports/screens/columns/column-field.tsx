/*
 * Shows one column of the chosen file as a list item: its name, some sample values and a select
 * field for the import field it fills. The component keeps no state of its own. The chosen key
 * comes in as value, and a new choice goes out through onChange for the parent to keep.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { fieldLabel, type ImportHeader, type ImportJob } from '../../data/import-job.ts';
import * as texts from '../../texts.ts';
import styles from './column-field.module.css';

interface ColumnFieldProps {
  header: ImportHeader;
  job: ImportJob;
  /** The key of the chosen field. Empty if the column is left out. */
  value: string;
  onChange: (field: string) => void;
}

/** A column with its name, its first values and the choice of a field. */
export function ColumnField({ header, job, value, onChange }: ColumnFieldProps) {
  const t = useText();
  // The mark for a required field is added to the visible label only. The value stays the bare
  // key, so what onChange reports can go straight into the mapping.
  const fields = job.fields.map(({ key, required }) => {
    const label = t(fieldLabel(job.type, key));
    return { value: key, label: required ? label + t(texts.requiredMark) : label };
  });
  return (
    <li className={styles.column}>
      <div className={styles.words}>
        <div className={styles.name}>
          <UserText lines={2}>{header.name}</UserText>
        </div>
        <div className={styles.samples}>{joinFacts(header.samples)}</div>
      </div>
      <SelectField
        label={t(texts.field)}
        value={value}
        onChange={onChange}
        options={[{ value: '', label: t(texts.ignoreColumn) }, ...fields]}
        disabled={job.status === 'validating'}
        testId={`import-map-${header.name}`}
      />
    </li>
  );
}
