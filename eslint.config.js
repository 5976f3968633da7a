import parser from '@typescript-eslint/parser'
import vue from 'eslint-plugin-vue'

// oxlint reads the scripts and vue-tsc the types; what only the templates show is checked here.
export default [
  { ignores: ['dist', 'android', 'ios'] },
  ...vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser } },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/v-bind-style': ['error', 'shorthand', { sameNameShorthand: 'always' }],
      // Markup of the server could act in our name.
      'vue/no-v-html': ['error', { ignorePattern: '^(cleanHtml|postMarkup)\\(' }],
    },
  },
  { files: ['src/renew-web-view.js'], languageOptions: { ecmaVersion: 5, sourceType: 'script' } },
]
