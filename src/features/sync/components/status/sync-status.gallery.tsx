import { ApiError } from '#core/api/api-error.ts';
import { override } from '#core/providers/index.ts';
import type { SyncEngineStatus } from '#core/sync/sync-engine.ts';
import { summarize, syncEngineStatusProvider, syncStatusProvider } from '#core/sync/sync-status.ts';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { Card } from '#core/ui/layout/card.tsx';
import { SyncBanners } from './sync-banners.tsx';
import { SyncStatusButton } from './sync-status-button.tsx';
import { SyncStatusPanel } from './sync-status-panel.tsx';

const lastSuccessAt = Date.UTC(2026, 2, 31, 9, 5);
const broken = new ApiError('server', 'server_error', { status: 500 });

const situations: [string, SyncEngineStatus, number, number][] = [
  ['all sent', { phase: 'idle', lastSuccessAt }, 0, 0],
  ['on its way', { phase: 'running', lastSuccessAt }, 3, 0],
  ['waiting', { phase: 'idle' }, 1, 0],
  ['offline', { phase: 'offline', lastSuccessAt }, 12, 0],
  ['the server is in trouble', { phase: 'error', lastError: broken, lastSuccessAt }, 2, 0],
  ['refused', { phase: 'idle', lastSuccessAt }, 0, 2],
];

export function SyncStatusGallery() {
  return situations.map(([name, engine, pending, issues]) => (
    <Sample key={name} name={name} wide>
      <SampleApp
        overrides={[
          override(syncEngineStatusProvider, () => engine),
          override(syncStatusProvider, () => summarize(engine, pending, issues)),
        ]}
      >
        <SyncBanners />
        <SyncStatusButton />
        <Card>
          <SyncStatusPanel />
        </Card>
      </SampleApp>
    </Sample>
  ));
}
