/*
 * Lists the keyboard shortcuts of the counter as a row of hints. It only displays them and reacts
 * to no key itself, so a key changed where it is handled has to be changed here too.
 */
import { useText } from '#core/l10n/language.ts';
import { scan } from '#core/l10n/messages.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { customer } from '#core/l10n/words.ts';
import { discount, removeLine } from './cart/texts.ts';
import { quantity } from './dialogs/texts.ts';
import { howItIsPaid } from './payment/texts.ts';
import styles from './shortcut-bar.module.css';
import { priceTier } from './texts.ts';

/**
 * These two keys have a name that depends on the language, unlike F2 to F9, which are plain
 * strings.
 */
const deleteKey = text('Suppr', 'Del', 'Del');
const escapeKey = text('Échap', 'Esc', 'Esc');
const cashIn = text('Encaisser', 'Cash in', 'تحصيل');
const clearSearch = text('Vider la recherche', 'Clear search', 'إفراغ البحث');

const shortcuts: readonly (readonly [key: Text | string, does: Text])[] = [
  ['F2', scan],
  ['F3', customer],
  ['F4', priceTier],
  ['F6', discount],
  ['F8', howItIsPaid],
  ['F9', cashIn],
  ['+ / −', quantity],
  [deleteKey, removeLine],
  [escapeKey, clearSearch],
];

/** The keys that can be used at the counter, and what they do. */
export function ShortcutBar() {
  const t = useText();
  return (
    <ul className={styles.bar} data-testid="pos-shortcut-bar">
      {shortcuts.map(([key, does]) => {
        // The displayed name also serves as the React key, so no two entries may show the same
        // name in any language.
        const name = typeof key === 'string' ? key : t(key);
        return (
          <li key={name}>
            <kbd className={styles.key}>{name}</kbd> {t(does)}
          </li>
        );
      })}
    </ul>
  );
}
