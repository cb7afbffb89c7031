import { type Action, type Intent, IntentButton } from './intent-button.tsx';

interface IconButtonProps extends Action {
  icon: string;
  intent?: Intent;
  size?: 's' | 'm' | 'l';
  skipsTab?: boolean;
}

/** A plain button with only an icon: `<IconButton label={t(close)} icon={mdiClose} … />`. */
export function IconButton({ intent = 'neutral', ...button }: IconButtonProps) {
  return <IntentButton {...button} intent={intent} variant="transparent" iconOnly />;
}
