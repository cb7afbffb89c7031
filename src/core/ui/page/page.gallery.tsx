/*
 * Shows `Page` in three situations: inside a shell, above another page, and nested in a page. The
 * samples differ in the contexts around them and in the props they pass, as these decide which
 * bars and buttons `PageFrame` draws. The handlers do nothing, and the search field keeps its
 * empty value, so the samples hold no state.
 */
import {
  mdiAccountCircle,
  mdiBellOutline,
  mdiCloudCheckOutline,
  mdiDeleteOutline,
  mdiDownload,
  mdiFilterVariant,
  mdiPlus,
  mdiPrinter,
  mdiQrcodeScan,
} from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import * as messages from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { PageContext } from '#core/navigation/navigator.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { TextField } from '../fields/text-field.tsx';
import { Sample } from '../gallery/sample.tsx';
import { Screen } from '../gallery/screen.tsx';
import { Page } from './page.tsx';
import { type Shell, ShellContext } from './shell.ts';

const customers = text('Clients', 'Customers', 'الزبائن');
const newCustomer = text('Nouveau client', 'New customer', 'زبون جديد');
const exportList = text('Exporter la liste', 'Export the list', 'تصدير القائمة');
const merge = text('Fusionner', 'Merge', 'دمج');
const device = text(
  'Samsung Galaxy S23 Ultra, écran et batterie',
  'Samsung Galaxy S23 Ultra, screen and battery',
  'سامسونج جالاكسي S23 ألترا، الشاشة والبطارية',
);
/**
 * `FloatingAction` disables its button if `onPress` is missing, so samples that should look
 * enabled need a handler. The reset entry below has none on purpose of contrast with its
 * neighbours.
 */
const nothing = () => {};

/**
 * The index starts at 0, so the names end in 1 to 30. The number also keeps the keys unique, as
 * the rest of the name is the same in each row.
 */
function Rows() {
  return Array.from({ length: 30 }, (_, row) => `Amel Benali ${row + 1}`).map((name) => (
    <p key={name}>{name}</p>
  ));
}

export function PageGallery() {
  const t = useText();
  // The `key` is needed because the shell receives its tools as an array.
  const account = <IconButton key="account" label="Amel" icon={mdiAccountCircle} onPress={nothing} />;
  const sync = <IconButton key="sync" label="Sync" icon={mdiCloudCheckOutline} onPress={nothing} />;
  // Built during rendering because the label of the scan action depends on the language.
  // `PageFrame` hands it on to its bars, unless the page is `bare` or part of another.
  const shell: Shell = {
    tools: [sync, account],
    actions: [
      { label: 'Notifications', icon: mdiBellOutline, onPress: nothing },
      { label: t(messages.scan), icon: mdiQrcodeScan, onPress: nothing },
    ],
  };
  // In the second sample the count of 0 still gets a pill, since `PageHeader` only leaves it out
  // for `undefined`. In the third, the outer page sets `InsidePage`, so the inner one gets a
  // `PageHeader` even at phone width, and its area is a `section` because the `main` element is
  // already around it.
  return (
    <>
      <Sample name="a list, in the shell" wide>
        <Screen>
          <ShellContext value={shell}>
            <Page
              title={t(customers)}
              count={1284}
              actions={[
                { label: t(messages.print), icon: mdiPrinter, intent: 'print', onPress: nothing },
                { label: t(exportList), icon: mdiDownload, tooltip: 'CSV', onPress: nothing },
              ]}
              overflow={[
                { label: t(merge), onPress: nothing },
                { label: t(messages.reset) },
                {
                  label: t(messages.deleteLabel),
                  icon: mdiDeleteOutline,
                  intent: 'danger',
                  onPress: nothing,
                },
              ]}
              primary={{ label: t(newCustomer), icon: mdiPlus, shortcut: 'N', onPress: nothing }}
            >
              <Rows />
            </Page>
          </ShellContext>
        </Screen>
      </Sample>
      <Sample name="a page over another, with a long title and a search field" wide>
        <Screen height={320}>
          <PageContext value={{ canPop: true, isShown: () => true }}>
            <Page
              title={t(device)}
              count={0}
              extra={
                <TextField
                  label={t(messages.search)}
                  hideLabel
                  value=""
                  placeholder={t(messages.search)}
                  onChange={nothing}
                />
              }
              actions={[{ label: t(messages.all), icon: mdiFilterVariant, pinned: true, onPress: nothing }]}
            >
              <Rows />
            </Page>
          </PageContext>
        </Screen>
      </Sample>
      <Sample name="a page inside a page" wide>
        <Screen height={240}>
          <Page title={t(customers)} fill>
            <Page title="Amel Benali" actions={[{ label: t(messages.edit), onPress: nothing }]}>
              <Rows />
            </Page>
          </Page>
        </Screen>
      </Sample>
    </>
  );
}
