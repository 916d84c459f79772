export * from './colors';
export * from './ThemeContext';
