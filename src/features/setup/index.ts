// What other features may use of this one.

export { SetupSteps } from './components/setup-steps.tsx';
