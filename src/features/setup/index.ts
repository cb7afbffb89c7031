// The screens and components that other features show, and the paths to them.

export { SetupSteps } from './components/setup-steps.tsx';
