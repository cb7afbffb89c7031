import { useEffect, useEffectEvent, useRef } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { readCountStatus } from '../../data/counts/open-count.ts';
import { cancelled, validated } from './texts.ts';

/** Says that a colleague has ended the stock count. Otherwise the page would only offer to start a new one. */
export function useToldOfEnd(openCountId: string | undefined): void {
  const t = useText();
  const container = useContainer();
  const last = useRef<string>(undefined);
  const tell = useEffectEvent(async (countId: string) => {
    const status = await readCountStatus(container.read(appDatabaseProvider), countId);
    if (status === 'completed') showSnack(container, t(validated));
    if (status === 'cancelled') showSnack(container, t(cancelled));
  });
  useEffect(() => {
    if (last.current && !openCountId) void tell(last.current);
    last.current = openCountId;
  }, [openCountId]);
}
