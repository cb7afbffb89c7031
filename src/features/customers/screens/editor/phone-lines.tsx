/*
 * Edits the phone numbers of a customer as lines of the surrounding form. The lines keep no state
 * of their own: each change goes through the form, and the lines are drawn again from it. Changes
 * to one number go through its line, while choosing the primary number rewrites the whole list,
 * because the other numbers must lose the mark in the same step. Below each number, a lookup warns
 * if another customer already has it.
 */
import { mdiClose, mdiPlus } from '@mdi/js';
import { phoneLabels } from '#core/codes/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { storedPhone } from '#core/phone/phone.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { PhoneField } from '#core/ui/fields/phone-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { lineKey } from '#core/ui/form/line-key.ts';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { phoneOwnerProvider, phoneTaken } from '../../data/customer-phones.ts';
import { customerPath } from '../../paths.ts';
import { blankPhone, type CustomerForm, type PhoneForm } from './customer-form.ts';
import styles from './phone-lines.module.css';
import * as texts from './texts.ts';

/**
 * From this many lines on, the button for adding one is hidden.
 */
const MOST = 10;

interface PhoneLinesProps {
  form: FormOf<CustomerForm>;
  /** Undefined for a new customer. */
  customerId: string | undefined;
}

/** The phone numbers of a customer. One of them is the primary one. */
export function PhoneLines({ form, customerId }: PhoneLinesProps) {
  const t = useText();
  // Lines are told apart by their key, not by their position, so removing one doesn't shift the
  // React state of those after it.
  const lines = form.lines('phones');
  /** Makes the number with this key the primary one. Without a key, the first number. */
  const makePrimary = (key: FormLine<PhoneForm>['key'] | undefined) =>
    form.changeLines('phones', (phones) =>
      phones.map((phone, index) => ({
        ...phone,
        isPrimary: key === undefined ? index === 0 : lineKey(phone) === key,
      })),
    );
  return (
    <Section title={t(texts.phones)}>
      <Stack gap={6}>
        {lines.map((line, index) => (
          <PhoneLine
            key={line.key}
            line={line}
            index={index}
            customerId={customerId}
            onMakePrimary={() => makePrimary(line.key)}
            onRemove={
              lines.length > 1
                ? () => {
                    // The order matters. If A is primary in A, B, C, removing it first leaves B,
                    // C, and the next step marks B. The other way round, A would be marked again
                    // and then removed, leaving no primary number.
                    line.remove();
                    // Only needed if the primary number goes; otherwise the mark stays where it
                    // is.
                    if (line.values.isPrimary) makePrimary(undefined);
                  }
                : undefined
            }
          />
        ))}
        {lines.length < MOST && (
          <Row>
            <IntentButton
              label={t(texts.addPhone)}
              icon={mdiPlus}
              variant="outline"
              onPress={() => form.addLine('phones', blankPhone)}
              testId="customer-phone-add"
            />
          </Row>
        )}
      </Stack>
    </Section>
  );
}

interface PhoneLineProps {
  line: FormLine<PhoneForm>;
  index: number;
  customerId: string | undefined;
  onMakePrimary: () => void;
  /**
   * Undefined for the only line left, which then shows no remove button, so the form keeps at
   * least one line.
   */
  onRemove: (() => void) | undefined;
}

/**
 * Draws one number with its label, its marks and the warning. A blank line after the first takes
 * the focus, so a number just added can be typed at once, while opening the form doesn't jump to
 * the first number. Pressing the primary mark again keeps it: a number loses it only when another
 * one gets it.
 */
function PhoneLine({ line, index, customerId, onMakePrimary, onRemove }: PhoneLineProps) {
  const t = useText();
  const { isPrimary, isWhatsapp, isOptional } = line.values;
  return (
    <Stack>
      <PhoneField
        {...line.field('number')}
        label={t(texts.phoneNumber)}
        required={!isOptional}
        autoFocus={index > 0 && !line.values.number}
        end={
          onRemove && (
            <IconButton
              label={t(texts.remove)}
              icon={mdiClose}
              onPress={onRemove}
              testId={`customer-phone-remove-${index}`}
            />
          )
        }
        testId={`customer-phone-${index}`}
      />
      <Row>
        <div className={styles.type}>
          <SelectField
            {...line.field('label')}
            onChange={(label) => line.change({ label: label ?? 'mobile' })}
            label={t(texts.type)}
            options={codeOptions(t, phoneLabels)}
          />
        </div>
        <Chip
          label={t(texts.primary)}
          selected={isPrimary}
          onToggle={onMakePrimary}
          testId={`customer-phone-primary-${index}`}
        />
        <Chip
          label="WhatsApp"
          selected={isWhatsapp}
          onToggle={() => line.change({ isWhatsapp: !isWhatsapp })}
          testId={`customer-phone-whatsapp-${index}`}
        />
      </Row>
      <Owner phone={storedPhone(line.values.number)} customerId={customerId} index={index} />
    </Stack>
  );
}

/** Warns if the typed number belongs to another customer. */
function Owner({
  phone,
  customerId,
  index,
}: {
  /**
   * In stored form. Undefined while the typed text isn't a complete number.
   */
  phone: string | undefined;
  /**
   * Left out of the search, so a customer isn't warned about their own number.
   */
  customerId: string | undefined;
  index: number;
}) {
  const t = useText();
  const navigator = useNavigator();
  // A hook has to run on each render, so the lookup is also watched without a number, and its
  // result is ignored below.
  const owner = useWatch(phoneOwnerProvider({ phone: phone ?? '', except: customerId })).data;
  // The warning doesn't block saving here: `checkCustomer` knows nothing of owners.
  if (!phone || !owner) return null;
  return (
    <Banner
      tone="warning"
      message={t(phoneTaken, { name: owner.name })}
      action={{
        label: t(texts.openOwner, { name: owner.name }),
        // Pushed on top, so the form stays beneath it in the navigation.
        onPress: () => navigator.push(customerPath(owner.id)),
      }}
      testId={`customer-phone-owner-${index}`}
    />
  );
}
