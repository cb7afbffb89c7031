import { useEffect, useRef } from 'react';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { readCountResult } from '../../data/counts/open-count.ts';
import { cancelled, validated, validatedAsExpected } from './texts.ts';

/** Says that a colleague has ended the stock count. Otherwise the page would only offer to start a new one. */
export function useToldOfEnd(openCountId: string | undefined): void {
  const container = useContainer();
  const last = useRef<string>(undefined);
  useEffect(() => {
    if (last.current && !openCountId) void tellOfEnd(container, last.current);
    last.current = openCountId;
  }, [container, openCountId]);
}

/** Says how a stock count has ended, and only announces corrections that will come. */
export async function tellOfEnd(container: Container, countId: string): Promise<void> {
  const t = container.read(screenTextProvider);
  const { status, corrects } = (await readCountResult(container.read(appDatabaseProvider), countId)) ?? {};
  if (status === 'completed') showSnack(container, t(corrects ? validated : validatedAsExpected));
  if (status === 'cancelled') showSnack(container, t(cancelled));
}
