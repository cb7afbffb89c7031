/*
 * Shows the table of keyboard shortcuts and the switch that turns the single-key ones off. The
 * rows are plain data for display and are not derived from the key handling, so a changed shortcut
 * has to be changed in both places. On rendering, rows whose page the member may not open are
 * dropped, and the rest are translated. The switch writes to the shared setting that the key
 * listener reads at each press, so it takes effect without closing the sheet.
 */
import { useText } from '#core/l10n/language.ts';
import { close, save } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { activeCasesPath, newCasePath } from '#features/cases/paths.ts';
import { customersPath } from '#features/customers/paths.ts';
import { newRepair } from '../shell/texts.ts';
import styles from './shortcuts-help-sheet.module.css';
import { setSingleKeyShortcuts, singleKeyShortcutsProvider } from './single-key-shortcuts.ts';

const shortcuts = text('Raccourcis', 'Shortcuts', 'الاختصارات');
const keysColumn = text('Touches', 'Keys', 'المفاتيح');
const actionColumn = text('Action', 'Action', 'الإجراء');
/**
 * The key names stay the same in all three languages, as they are what is printed on the keys. F2
 * and `?` are not covered by this setting.
 */
const singleKeys = text(
  'Raccourcis à une touche (N, /, G…)',
  'Single-key shortcuts (N, /, G…)',
  'اختصارات بمفتاح واحد (N، /، G…)',
);
/**
 * Dictated text can arrive as key presses, and a lone letter would then start a shortcut.
 */
const forDictation = text(
  'Désactivez-les si vous utilisez la dictée vocale.',
  'Turn them off if you use voice dictation.',
  'عطّلها إذا كنت تستعمل الإملاء الصوتي.',
);

/** Shown between two keys that are pressed one after the other. */
const then = text('puis', 'then', 'ثم');

/** A key that opens a page is only shown to members who may open it. */
const rows: readonly (readonly [keys: readonly (string | Text)[], action: Text, page?: string])[] = [
  [['N'], newRepair, newCasePath],
  [['/'], text('Recherche', 'Search', 'البحث')],
  [['F2'], text('Placer le curseur sur le scan', 'Focus scan field', 'التركيز على حقل المسح')],
  [['Ctrl', '+', 'P'], text("Menu d'impression", 'Print menu', 'قائمة الطباعة')],
  [['Ctrl', '+', 'S'], save],
  [['G', then, 'D'], text('Aller au tableau de bord', 'Go to dashboard', 'الذهاب إلى لوحة التحكم')],
  [['G', then, 'R'], text('Aller aux réparations', 'Go to repairs', 'الذهاب إلى الإصلاحات'), activeCasesPath],
  [['G', then, 'C'], text('Aller aux clients', 'Go to customers', 'الذهاب إلى الزبائن'), customersPath],
  [['Esc'], text('Fermer le panneau ou le dialogue', 'Close panel or dialog', 'إغلاق اللوحة أو النافذة')],
  [['?'], text('Afficher les raccourcis', 'Show shortcuts', 'عرض الاختصارات')],
];

/**
 * Three rules for the rows follow from how they are rendered. The English text of the action is
 * the React key, so it must be unique. Within a row, no key may occur twice and there may be one
 * joint at most, since all joints share the key `joint`. And `then` is recognized by identity, so
 * a sequence must use that very constant, not a text with the same words.
 */
export function ShortcutsHelpSheet() {
  const t = useText();
  const container = useContainer();
  // Closes the modal that this sheet is shown in, so the sheet has to be rendered inside one.
  const dismiss = useClose();
  // Rows without a page, such as F2, are shown to everyone; `mayOpen` is asked only for the
  // others.
  const mayOpen = useWatch(mayOpenProvider);
  // The sheet has nothing to confirm, since the switch applies at once. So this one button
  // replaces the usual cancel.
  const actions = (
    <IntentButton
      label={t(close)}
      intent="neutral"
      variant="outline"
      onPress={() => dismiss()}
      testId="shortcuts.dismiss"
    />
  );
  // A combination such as Ctrl + P is forced to run left to right, while G then D follows the
  // language and so runs right to left in Arabic. The `useWatch` inside the switch's props is a
  // hook of this component, so the switch must not be put behind a condition as it stands.
  return (
    <ModalScaffold title={t(shortcuts)} actions={actions} showCancel={false}>
      <Stack gap={4} testId="shortcuts.dialog">
        <table className={styles.table}>
          <thead>
            <tr>
              <th>{t(keysColumn)}</th>
              <th>{t(actionColumn)}</th>
            </tr>
          </thead>
          <tbody>
            {rows
              .filter(([, , page]) => !page || mayOpen(page))
              .map(([keys, action]) => (
                <tr key={action.en}>
                  <td>
                    {/* Sequences of keys run in the direction of the text. */}
                    <span dir={keys.includes(then) ? undefined : 'ltr'} className={styles.keys}>
                      {keys.map((key) =>
                        typeof key === 'string' && key !== '+' ? (
                          <kbd key={key} className={styles.key}>
                            {key}
                          </kbd>
                        ) : (
                          <span key="joint">{typeof key === 'string' ? key : t(key)}</span>
                        ),
                      )}
                    </span>
                  </td>
                  <td>{t(action)}</td>
                </tr>
              ))}
          </tbody>
        </table>
        <Switch
          label={t(singleKeys)}
          detail={t(forDictation)}
          checked={useWatch(singleKeyShortcutsProvider)}
          onChange={(on) => void setSingleKeyShortcuts(container, on)}
          testId="shortcuts.single_key"
        />
      </Stack>
    </ModalScaffold>
  );
}
