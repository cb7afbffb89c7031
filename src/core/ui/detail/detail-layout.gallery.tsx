/*
 * Shows the layout of a record with an invented repair, once with its sections as children and
 * once with tabs. The props common to both samples are built once and spread into each, so a
 * change to them shows in both. A small helper makes the device sections, which serve as children
 * in the first sample and as the content of the first tab in the second. No action does anything,
 * and nothing is kept in state.
 */
import {
  mdiAccountOutline,
  mdiCancel,
  mdiCash,
  mdiMessageOutline,
  mdiPencil,
  mdiPlay,
  mdiPrinter,
} from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import * as messages from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { StatusBadge } from '../feedback/status-badge.tsx';
import { TextField } from '../fields/text-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { Expander } from '../layout/expander.tsx';
import { Section } from '../layout/section.tsx';
import { DetailLayout } from './detail-layout.tsx';

const repairs = text('Réparations', 'Repairs', 'الإصلاحات');
const start = text('Commencer la réparation', 'Start the repair', 'بدء الإصلاح');
const write = text('Écrire au client', 'Message the customer', 'مراسلة الزبون');
const cancelRepair = text('Annuler la réparation', 'Cancel the repair', 'إلغاء الإصلاح');
const accepted = text('Devis accepté', 'Quote accepted', 'تم قبول العرض');
const urgent = text('Urgent', 'Urgent', 'مستعجل');
/**
 * The date, the receiver and the promise form one translated sentence, so they enter the facts as
 * a single entry and each language keeps its own word order.
 */
const received = text(
  'Reçu le 12/05/2025 par Yacine, promis pour demain',
  'Received on 12/05/2025 by Yacine, promised for tomorrow',
  'استُلم يوم 12/05/2025 من طرف ياسين، موعده غدًا',
);
const devices = text('Appareils', 'Devices', 'الأجهزة');
/**
 * Filler text for every device section and for the expander.
 */
const fault = text('Écran cassé, ne charge plus', 'Broken screen, no longer charges', 'شاشة مكسورة ولا يشحن');
const customer = text('Client', 'Customer', 'الزبون');
const payments = text('Paiements', 'Payments', 'المدفوعات');
const history = text('Historique', 'History', 'السجل');
const note = text('Note interne', 'Internal note', 'ملاحظة داخلية');
const functions = text('Tests à la réception', 'Checks on arrival', 'فحوص الاستلام');
/**
 * Shared handler for every button and for the note field. The note's value is a constant empty
 * string, so typed text is not kept here.
 */
const nothing = () => {};

export function RepairDetail() {
  const t = useText();
  // Builds one device section from its name. It is called directly for the children and passed to
  // `map` for the tab; `map` also hands over an index and the array, which the single parameter
  // ignores. The key matters in the mapped list, where names must differ.
  const device = (name: string) => (
    <Section
      key={name}
      title={name}
      end={
        <IntentButton
          label={t(messages.edit)}
          size="m"
          variant="outline"
          intent="neutral"
          onPress={nothing}
        />
      }
    >
      <p>{t(fault)}</p>
    </Section>
  );
  // The `as const` at the end keeps values such as 'positive' and 'print' as literal types;
  // without it they would widen to string and no longer fit a prop that accepts only certain
  // intents. It also makes the arrays readonly, which the header's props allow. There is no
  // `lead`, so `DetailHeader` makes the title its main heading. Labels within `actions` must
  // differ, as the header uses them as keys.
  const repair = {
    title: 'REP-2025-00128',
    breadcrumbs: [{ label: t(repairs), onPress: nothing }],
    chips: (
      <>
        <StatusBadge tone="accepted" label={t(accepted)} />
        <StatusBadge tone="waitingParts" label={t(urgent)} />
      </>
    ),
    facts: [t(received)],
    nextStep: { label: t(start), icon: mdiPlay, intent: 'positive', onPress: nothing },
    actions: [
      {
        label: t(messages.print),
        icon: mdiPrinter,
        intent: 'print',
        shortcut: 'Ctrl+P',
        pinned: true,
        onPress: nothing,
      },
      { label: t(write), icon: mdiMessageOutline, intent: 'communicate', pinned: true, onPress: nothing },
      { label: t(messages.edit), icon: mdiPencil, onPress: nothing },
    ],
    overflow: [{ label: t(cancelRepair), icon: mdiCancel, intent: 'danger', onPress: nothing }],
    side: (
      <>
        <Section
          title={t(customer)}
          end={
            <IconButton
              label={t(customer)}
              icon={mdiAccountOutline}
              size="m"
              onPress={nothing}
              intent="primary"
            />
          }
        >
          <p>Amel Benali</p>
        </Section>
        <Section
          title={t(payments)}
          end={<IconButton label={t(payments)} icon={mdiCash} size="m" onPress={nothing} intent="primary" />}
        >
          <p>—</p>
        </Section>
      </>
    ),
  } as const;
  // Gives the samples a fixed page context in place of real navigation. `canPop` is the flag the
  // header checks before it draws a back button, so true lets the samples include one. Both
  // samples sit under this one value.
  return (
    <PageContext value={{ canPop: true, isShown: () => true }}>
      <Sample name="a repair" wide>
        <Screen height={640}>
          <DetailLayout {...repair}>
            {device('Samsung Galaxy A52')}
            {device('iPhone 12')}
            <Expander title={t(functions)} detail={isolate('7 / 9')}>
              <p>{t(fault)}</p>
            </Expander>
          </DetailLayout>
        </Screen>
      </Sample>
      <Sample name="with tabs" wide>
        <Screen height={640}>
          <DetailLayout
            {...repair}
            tabs={[
              { id: 'devices', label: t(devices), content: ['A52', 'A53', 'A54', 'A55'].map(device) },
              {
                id: 'note',
                label: t(note),
                content: <TextField label={t(note)} value="" onChange={nothing} lines={3} />,
                testId: 'tab-note',
              },
              { id: 'history', label: t(history), content: <Section title={t(history)} /> },
            ]}
          />
        </Screen>
      </Sample>
    </PageContext>
  );
}
