import type { Codes } from '#core/data/codes.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { useText } from '#core/l10n/language.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';

interface CodeChipsProps<C extends string> {
  label: string;
  codes: Codes<C>;
  offered: readonly C[];
  /** May hold codes that are no longer offered. Those are shown, too, until somebody takes them off. */
  chosen: readonly string[];
  onChange: (chosen: readonly string[]) => void;
  /** Begins the test id of each chip. */
  keyPrefix: string;
}

/** A choice of codes, such as accessories, of which several can apply to a device. */
export function CodeChips<C extends string>(props: CodeChipsProps<C>) {
  const { label, codes, offered, chosen, onChange, keyPrefix } = props;
  const t = useText();
  return (
    <FieldGroup label={label}>
      {[...new Set<string>([...offered, ...chosen])].map((code) => {
        const isChosen = chosen.includes(code);
        return (
          <Chip
            key={code}
            label={nameOfCode(t, codes, code)}
            selected={isChosen}
            onToggle={() => onChange(isChosen ? chosen.filter((other) => other !== code) : [...chosen, code])}
            testId={`${keyPrefix}-${code}`}
          />
        );
      })}
    </FieldGroup>
  );
}
