import { mdiDotsVertical } from '@mdi/js';
import { useRef } from 'react';
import { useText } from '#core/l10n/language.ts';
import { more } from '#core/l10n/messages.ts';
import { IntentButton } from '../actions/intent-button.tsx';
import type { Column } from './column.ts';

/** The last column of a list whose rows have a menu: `const columns = [name, phone, balance, menuColumn]`. */
export const menuColumn: Column<unknown> = {
  key: 'menu',
  title: more,
  hideTitle: true,
  value: () => <RowMenuButton />,
  width: 56,
};

/** Asks for the menu of the row or card that it stands in, as the right button of a mouse does. */
export function RowMenuButton() {
  const t = useText();
  const place = useRef<HTMLSpanElement>(null);
  function ask() {
    const { left, bottom } = place.current!.getBoundingClientRect();
    const at = { clientX: left, clientY: bottom };
    place.current?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, ...at }));
  }
  return (
    <span ref={place}>
      <IntentButton
        label={t(more)}
        icon={mdiDotsVertical}
        iconOnly
        size="m"
        intent="neutral"
        variant="transparent"
        onPress={ask}
        testId="tvx-data-list.menu"
      />
    </span>
  );
}
