/*
 * Shows the first rows of a long list in a section, among chips and in a `DataList`. In the first
 * two, `Rest` stands after the rows and offers the others, while the `DataList` receives the whole
 * result of `useFirst` as its rows.
 */
import { useText } from '#core/l10n/language.ts';
import { repairs } from '#core/l10n/words.ts';
import { Chip } from '../chips/chip.tsx';
import { FieldGroup } from '../fields/field-group.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Section } from '../layout/section.tsx';
import { SectionRow } from '../layout/section-row.tsx';
import { DataList } from './data-list.tsx';
import { Rest } from './rest.tsx';
import { someList } from './some-list.tsx';
import { someRepairs } from './some-repairs.ts';
import { useFirst } from './use-portion.ts';

/**
 * Made once for the module, so each render passes the same array to `useFirst`.
 */
const many = someRepairs(312);

export function FirstRows() {
  const t = useText();
  // The rows and `Rest` of a sample read the same result, so the number shown matches what is
  // drawn.
  const shown = useFirst(3, many);
  const chips = useFirst(2, many);
  return (
    <>
      <Sample name="in a section" wide>
        <Section title={t(repairs)}>
          {shown.data.map(({ id, customer, device }) => (
            <SectionRow key={id} label={customer} detail={device} />
          ))}
          <Rest of={shown} />
        </Section>
      </Sample>
      <Sample name="among chips" wide>
        <FieldGroup label={t(repairs)}>
          {chips.data.map(({ id, device }) => (
            <Chip key={id} label={device} selected={false} onToggle={() => {}} />
          ))}
          <Rest of={chips} />
        </FieldGroup>
      </Sample>
      <Sample name="in a list" wide>
        <DataList {...someList} rows={useFirst(4, many)} embedded />
      </Sample>
    </>
  );
}
