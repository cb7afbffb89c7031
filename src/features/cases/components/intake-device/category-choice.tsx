import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { withCategory } from '../../data/intake/device-families.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { deviceKindIcon } from '../device-kind-icon.ts';
import { category, noCategories } from './texts.ts';

interface CategoryChoiceProps {
  device: FormFields<IntakeDeviceDraft>;
  /** Begins the test id of each chip. */
  keyPrefix: string;
}

/** What kind of device it is, which decides what else is asked of it. */
export function CategoryChoice({ device, keyPrefix }: CategoryChoiceProps) {
  const t = useText();
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  const error = device.error('categoryId');
  return (
    <FieldGroup
      label={t(category)}
      required
      error={error && categories.length === 0 ? t(noCategories) : error}
    >
      {categories.map((offered) => (
        <Chip
          key={offered.id}
          label={t(offered.name)}
          icon={deviceKindIcon(offered.icon)}
          selected={offered.id === device.values.categoryId}
          onToggle={() => device.change(withCategory(device.values, offered))}
          testId={`${keyPrefix}-category-${offered.id}`}
        />
      ))}
    </FieldGroup>
  );
}
