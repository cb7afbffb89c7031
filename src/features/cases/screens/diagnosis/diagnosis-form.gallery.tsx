/*
 * Shows the diagnosis dialog in the gallery with fixed data. SampleApp overrides the providers of
 * the case, the price list and the permissions, and the button inside it runs openDiagnosis, which
 * loads the overridden case and shows the form as a modal.
 */
import { permissions } from '#core/auth/permissions.ts';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { override } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { SampleApp } from '#core/ui/gallery/sample-app.tsx';
import { ModalHost } from '#core/ui/modal/modal-host.tsx';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { laborPriceLinesProvider } from '../../data/labor-prices.ts';
import { someDetails } from '../../testing/some-details.ts';
import { openDiagnosis } from './open-diagnosis.tsx';

/**
 * The first line fits one brand and any model whose name contains its own, the second fits any
 * brand. The map sets the category of both to null, so neither is ruled out by the kind of device.
 */
const prices = [
  {
    id: '1',
    repairLabel: 'Remplacement écran Galaxy A',
    price: 1_200_000,
    brand: 'Samsung',
    model: 'Galaxy A',
  },
  { id: '2', repairLabel: 'Désoxydation', price: 300_000, brand: null, model: null },
].map((line) => ({ ...line, deviceCategoryId: null }));

export function Diagnosis() {
  const detail = someDetails(Date.now())['taken in'];
  return (
    <SampleApp
      overrides={[
        override(caseDetailProvider, () => ({ status: 'data', data: detail })),
        override(laborPriceLinesProvider, () => ({ status: 'data', data: prices })),
        override(currentPermissionsProvider, () => new Set(permissions)),
      ]}
    >
      <Sample name="opens in a dialog">
        <OpenDiagnosis />
      </Sample>
      <ModalHost />
    </SampleApp>
  );
}

/**
 * A component of its own, since useContainer has to run below SampleApp to find the container with
 * the overrides.
 */
function OpenDiagnosis() {
  const container = useContainer();
  // The override of the case ignores its argument, so any id would do here.
  return (
    <IntentButton
      label="Diagnosis"
      onPress={() => openDiagnosis(container, { id: 'case' })}
      testId="diagnosis"
    />
  );
}
