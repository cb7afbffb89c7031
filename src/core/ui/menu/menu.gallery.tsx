/*
 * Shows samples of menus: behind a button, with check marks, behind a disabled button, as a sheet
 * and at the pointer. The same actions array feeds all of them but the one with check marks, so
 * that the forms can be compared. The check marks follow the name in the component's state.
 */
import { mdiDelete, mdiPencil, mdiPrinter, mdiTranslate } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { deleteLabel, edit, more, print } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { confirmDanger } from '../modal/confirm.tsx';
import type { MenuAction } from './menu-action.ts';
import { MenuButton } from './menu-button.tsx';
import { showMenu } from './show-menu.tsx';

const offline = text('Hors ligne', 'Offline', 'غير متصل');
const part = text('Écran iPhone 12', 'iPhone 12 screen', 'شاشة iPhone 12');
const chooseLanguage = text('Langue', 'Language', 'اللغة');
/**
 * Each name serves as label, as state value and, without a testId, as React key, so the names must
 * differ.
 */
const names = ['Français', 'English', 'العربية'];

export function MenuGallery() {
  const t = useText();
  const container = useContainer();
  const [name, setName] = useState(names[0]);
  // Covers three kinds of entry: a plain one, one that is disabled because it has no onPress and
  // whose tooltip says why, and a dangerous one set apart.
  const actions: MenuAction[] = [
    { label: t(print), icon: mdiPrinter, onPress: () => {} },
    { label: t(edit), icon: mdiPencil, tooltip: t(offline) },
    {
      label: t(deleteLabel),
      icon: mdiDelete,
      intent: 'danger',
      apart: true,
      testId: 'delete',
      // Without a message the dialog shows its default warning. The answer is not used, so
      // confirming deletes nothing.
      onPress: () => confirmDanger(container, { title: t(part) }),
    },
  ];
  return (
    <Sample name="menu button, one of several, as a sheet; right click here for one at the pointer">
      <MenuButton label={t(more)} actions={actions} testId="menu" />
      <MenuButton
        label={t(chooseLanguage)}
        icon={mdiTranslate}
        actions={names.map((label) => ({ label, checked: label === name, onPress: () => setName(label) }))}
        testId="menu-checked"
      />
      <MenuButton label={t(more)} actions={actions} disabled />
      <IntentButton
        label="sheet"
        variant="outline"
        onPress={() => showMenu(container, { title: t(part), actions })}
        testId="menu-sheet"
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the menu offers what the buttons above do */}
      <div
        data-testid="menu-area"
        style={{ padding: 24, border: '1px dashed var(--stroke)' }}
        onContextMenu={(event) => {
          // Keeps the browser's own context menu from appearing as well.
          event.preventDefault();
          // Passing at makes showMenu open a popup at the pointer instead of a sheet, and the
          // title is then not shown. The client coordinates are relative to the viewport, like the
          // DOMRect that showMenu builds from them.
          showMenu(container, { title: t(part), actions, at: { x: event.clientX, y: event.clientY } });
        }}
      >
        {t(part)}
      </div>
    </Sample>
  );
}
