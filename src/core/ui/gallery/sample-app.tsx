import { type ReactNode, useMemo } from 'react';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, type Override, override } from '#core/providers/index.ts';
import { ContainerScope, useContainer } from '#core/providers/react.tsx';

/**
 * Shows a whole screen in the gallery, with data of its own.
 *
 *     <SampleApp overrides={[override(activeCases.rows, () => ({ status: 'data', data: repairs }))]}>
 *       <ActiveCasesScreen />
 *     </SampleApp>
 */
export function SampleApp({ overrides, children }: { overrides: readonly Override[]; children: ReactNode }) {
  const preferences = useContainer().read(preferencesStoreProvider);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what a sample begins with does not change
  const container = useMemo(
    () => new Container([override(preferencesStoreProvider, () => preferences), ...overrides]),
    [preferences],
  );
  return <ContainerScope container={container}>{children}</ContainerScope>;
}
