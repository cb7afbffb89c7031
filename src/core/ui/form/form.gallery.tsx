import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { useAction } from '../actions/use-action.ts';
import { Checkbox } from '../fields/checkbox.tsx';
import { RadioGroup } from '../fields/radio-group.tsx';
import { SelectField } from '../fields/select-field.tsx';
import { Switch } from '../fields/switch.tsx';
import { TextField } from '../fields/text-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { Page } from '../page/page.tsx';
import { FormBody } from './form-body.tsx';
import { FullWidth } from './form-grid.tsx';
import { FormPage } from './form-page.tsx';
import { FormSection } from './form-section.tsx';
import { SaveBar } from './save-bar.tsx';
import { useDraft } from './use-draft.ts';

const newCustomer = text('Nouveau client', 'New customer', 'زبون جديد');
const contact = text('Coordonnées', 'Contact', 'معلومات الاتصال');
const terms = text('Conditions', 'Terms', 'الشروط');
const kind = text('Type', 'Type', 'النوع');
const individual = text('Particulier', 'Individual', 'فرد');
const company = text('Entreprise', 'Company', 'شركة');
const name = text('Nom', 'Name', 'الاسم');
const phone = text('Téléphone', 'Phone', 'الهاتف');
const email = text('E-mail', 'E-mail', 'البريد الإلكتروني');
const note = text('Note', 'Note', 'ملاحظة');
const language = text('Langue des messages', 'Language of messages', 'لغة الرسائل');
const discount = text('Remise permanente', 'Standing discount', 'تخفيض دائم');
const agrees = text('Accepte les messages', 'Agrees to messages', 'يوافق على الرسائل');
const messages = text('Messages', 'Messages', 'الرسائل');
const reminders = text('Rappels automatiques', 'Automatic reminders', 'تذكيرات تلقائية');
const remindersExplained = text(
  'Trois jours après la réparation, si le téléphone n’est pas retiré.',
  'Three days after the repair, if the phone was not collected.',
  'بعد ثلاثة أيام من الإصلاح إذا لم يُستلم الهاتف.',
);
const signature = text('Signature', 'Signature', 'التوقيع');

const pause = (outcome: 'works' | 'fails') =>
  new Promise<void>((resolve, reject) =>
    setTimeout(() => (outcome === 'works' ? resolve() : reject(new Error('offline'))), 600),
  );

export function CustomerForm() {
  const t = useText();
  const empty = {
    kind: 'person',
    name: '',
    phone: '0555 12 34 56',
    email: '',
    note: '',
    language: 'fr',
    agrees: true,
  };
  const { draft, dirty, set, reset } = useDraft(empty);
  const save = useAction(() => pause(draft.name ? 'works' : 'fails'), reset);
  return (
    <Sample name="a form to fill in; saving fails without a name" wide>
      <Screen height={720}>
        <PageContext value={{ canPop: true, isShown: () => true }}>
          <FormPage
            title={t(newCustomer)}
            save={save}
            dirty={dirty}
            onCancel={reset}
            columns={2}
            saveTestId="save"
            cancelTestId="cancel"
          >
            <FormSection title={t(contact)}>
              <FullWidth>
                <RadioGroup
                  label={t(kind)}
                  value={draft.kind}
                  onChange={set('kind')}
                  options={[
                    { value: 'person', label: t(individual) },
                    { value: 'company', label: t(company) },
                  ]}
                  row
                />
              </FullWidth>
              <TextField label={t(name)} value={draft.name} onChange={set('name')} required testId="name" />
              <TextField label={t(phone)} value={draft.phone} onChange={set('phone')} dir="ltr" />
              <TextField label={t(email)} value={draft.email} onChange={set('email')} dir="ltr" />
              <FullWidth>
                <TextField label={t(note)} value={draft.note} onChange={set('note')} lines={3} />
              </FullWidth>
            </FormSection>
            <FormSection title={t(terms)}>
              <SelectField
                label={t(language)}
                value={draft.language}
                onChange={set('language')}
                options={[
                  { value: 'fr', label: 'Français' },
                  { value: 'ar', label: 'العربية' },
                ]}
                testId="language"
              />
              <TextField label={t(discount)} value="5" onChange={() => {}} end="%" />
              <Checkbox label={t(agrees)} checked={draft.agrees} onChange={set('agrees')} />
            </FormSection>
          </FormPage>
        </PageContext>
      </Screen>
    </Sample>
  );
}

export function SettingsPage() {
  const t = useText();
  const [stored, setStored] = useState({ reminders: true, signature: 'Atelier Benali, Alger' });
  const { draft, dirty, set, reset } = useDraft(stored);
  const save = useAction(
    () => pause('works'),
    () => setStored(draft),
  );
  return (
    <Sample name="settings, whose bar comes up with the first change" wide>
      <Screen height={360}>
        <Page
          title={t(messages)}
          footer={<SaveBar dirty={dirty} save={save} onDiscard={reset} maxWidth={640} />}
        >
          <FormBody>
            <FormSection>
              <Switch
                label={t(reminders)}
                detail={t(remindersExplained)}
                checked={draft.reminders}
                onChange={set('reminders')}
                testId="reminders"
              />
              <TextField
                label={t(signature)}
                value={draft.signature}
                onChange={set('signature')}
                testId="signature"
              />
            </FormSection>
          </FormBody>
        </Page>
      </Screen>
    </Sample>
  );
}
