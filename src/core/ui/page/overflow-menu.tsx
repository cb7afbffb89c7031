import { useText } from '#core/l10n/language.ts';
import { more } from '#core/l10n/messages.ts';
import { MenuButton } from '../menu/menu-button.tsx';
import type { PageAction } from './page-action.ts';

/** The actions without a place of their own, behind three dots. */
export function OverflowMenu({ actions }: { actions: readonly PageAction[] }) {
  const t = useText();
  return <MenuButton label={t(more)} actions={actions} testId="tvx_page.overflow" />;
}
