/*
 * Shows buttons that switch the theme, and one sample line for each text style. The buttons write
 * through `setThemeMode` and `useWatch` brings the new mode back, so the filled button follows the
 * state and not the press.
 */
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '../actions/intent-button.tsx';
import { Sample } from '../gallery/sample.tsx';
import { setThemeMode, themeModeProvider, themeModes } from './theme.ts';

/**
 * The keys must cover `themeModes`, as each button looks up its label by mode.
 */
const labels = {
  system: text("Comme l'appareil", 'Like the device', 'مثل الجهاز'),
  light: text('Clair', 'Light', 'فاتح'),
  dark: text('Sombre', 'Dark', 'داكن'),
};
const words = text('Écran remplacé, 12 500 DA', 'Screen replaced, 12,500 DA', 'تم استبدال الشاشة، 12500 د.ج');
/**
 * Each name is the end of a CSS variable: `body` stands for `--text-body`. The samples appear in
 * this order.
 */
const styles = [
  'display',
  'page-title',
  'title',
  'heading',
  'subheading',
  'strong',
  'large',
  'body',
  'small',
  'small-strong',
];

export function ThemeModes() {
  const t = useText();
  const container = useContainer();
  const current = useWatch(themeModeProvider);
  return (
    <Sample name="modes">
      {themeModes.map((mode) => (
        <IntentButton
          key={mode}
          label={t(labels[mode])}
          variant={mode === current ? 'filled' : 'outline'}
          onPress={() => setThemeMode(container, mode)}
        />
      ))}
    </Sample>
  );
}

export function TypeRamp() {
  const t = useText();
  // The variables are used as a whole `font` shorthand, so one value sets size, weight and family
  // together.
  return styles.map((style) => (
    <Sample key={style} name={`--text-${style}`}>
      <span style={{ font: `var(--text-${style})` }}>{t(words)}</span>
    </Sample>
  ));
}
