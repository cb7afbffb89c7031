import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useWatch } from '#core/providers/react.tsx';
import { type DeviceCategory, deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { deviceKindIcon } from './device-kind-icon.ts';

const noCategories = text(
  "Impossible de charger les catégories d'appareils.",
  'Device categories could not be loaded.',
  'تعذّر تحميل فئات الأجهزة.',
);

interface DeviceKindFieldProps {
  label: string;
  /** The id of the chosen category. */
  value: string | null;
  onChange: (category: DeviceCategory) => void;
  error: string | undefined;
  /** Begins the test id of each chip. */
  keyPrefix: string;
}

/** What kind of device it is, of those that the shop repairs. */
export function DeviceKindField({ label, value, onChange, error, keyPrefix }: DeviceKindFieldProps) {
  const t = useText();
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  return (
    <FieldGroup label={label} required error={error && categories.length === 0 ? t(noCategories) : error}>
      {categories.map((offered) => (
        <Chip
          key={offered.id}
          label={t(offered.name)}
          icon={deviceKindIcon(offered.icon)}
          selected={offered.id === value}
          onToggle={() => onChange(offered)}
          testId={`${keyPrefix}-category-${offered.id}`}
        />
      ))}
    </FieldGroup>
  );
}
